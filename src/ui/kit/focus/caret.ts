export const isTextField = (element: unknown): element is HTMLInputElement | HTMLTextAreaElement =>
  element instanceof HTMLElement &&
  element.matches('input:not([type="checkbox"], [type="radio"], [type="button"]), textarea');

/**
 * Left and Right move the caret while it can move. At the end of the text a new press moves the focus
 * instead, so that a remote can reach the field's neighbours. A held key stops at the end.
 */
export function movesCaret({ key, repeat, target }: Pick<KeyboardEvent, 'key' | 'repeat' | 'target'>) {
  if ((key !== 'ArrowLeft' && key !== 'ArrowRight') || !isTextField(target)) return false;
  const { selectionStart, selectionEnd, value } = target;
  if (repeat || selectionStart === null || selectionStart !== selectionEnd) return true;
  const isForward = (key === 'ArrowRight') === (getComputedStyle(target).direction === 'ltr');
  return selectionStart !== (isForward ? value.length : 0);
}
