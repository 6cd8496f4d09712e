/** What text is typed into. */
const isTextField = (element: unknown): element is HTMLInputElement | HTMLTextAreaElement =>
  element instanceof HTMLElement &&
  element.matches('input:not([type="checkbox"], [type="radio"], [type="button"]), textarea');

/**
 * Left and right belong to the caret as long as it can move. At the end of the text the next press leads on, so that a
 * remote gets to what stands beside the field; a key held down stops there.
 */
export function movesCaret({ key, repeat, target }: Pick<KeyboardEvent, 'key' | 'repeat' | 'target'>) {
  if ((key !== 'ArrowLeft' && key !== 'ArrowRight') || !isTextField(target)) return false;
  const { selectionStart, selectionEnd, value } = target;
  if (repeat || selectionStart === null || selectionStart !== selectionEnd) return true;
  const isForward = (key === 'ArrowRight') === (getComputedStyle(target).direction === 'ltr');
  return selectionStart !== (isForward ? value.length : 0);
}
