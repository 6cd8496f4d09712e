const ITEM = 'a[href], button, [role="button"], [role="radio"]';

const scrolls = (overflow: string) => overflow === 'auto' || overflow === 'scroll';

/** The innermost row or table around an element that scrolls sideways. */
export const sidewaysRowOf = (element: unknown) =>
  findAround(
    element,
    (around) => around.scrollWidth > around.clientWidth + 1 && scrolls(getComputedStyle(around).overflowX),
  );

/** The innermost element around a row, or the row itself, that scrolls up and down. */
export const pageAround = (row: unknown) =>
  findAround(
    row,
    (around) => around.scrollHeight > around.clientHeight + 1 && scrolls(getComputedStyle(around).overflowY),
  );

function findAround(element: unknown, isWanted: (around: HTMLElement) => boolean) {
  for (let around = element instanceof Element ? element : null; around; around = around.parentElement)
    if (around instanceof HTMLElement && isWanted(around)) return around;
  return null;
}

/** How far a row is from its start, and how far it can go. Both are positive, also in right-to-left text. */
export const placeOf = (row: HTMLElement) => ({
  at: Math.abs(row.scrollLeft),
  end: row.scrollWidth - row.clientWidth,
});

/** The width of the column that stays in place while the rest scrolls. */
export const pinnedWidthOf = (row: HTMLElement) =>
  Number.parseFloat(getComputedStyle(row).scrollPaddingInlineStart) || 0;

/** Moves a row by as many items as are in view, so that none is cut off at its start. */
export function turnPage(row: HTMLElement, step: 1 | -1) {
  const pitch = pitchOf(row);
  const inView = Math.max(1, Math.floor((row.clientWidth - pinnedWidthOf(row)) / pitch));
  scrollRow(row, (Math.round(placeOf(row).at / pitch) + step * inView) * pitch);
}

/** Scrolls what the wheel would move if the mouse were over the row itself, or else the row. */
export function followWheel(row: HTMLElement, way: number) {
  const page = pageAround(row);
  if (page) page.scrollBy({ top: way, behavior: 'instant' });
  else row.scrollBy({ left: isRightToLeft(row) ? -way : way, behavior: 'instant' });
}

/** Ends a drag. A row whose items lock into place goes on to the next one. */
export function settle(row: HTMLElement, step: number) {
  row.style.scrollSnapType = '';
  if (getComputedStyle(row).scrollSnapType === 'none') return;
  // The browser would jump there.
  row.style.scrollSnapType = 'none';
  row.addEventListener('scrollend', () => (row.style.scrollSnapType = ''), { once: true });
  const pitch = pitchOf(row);
  const items = placeOf(row).at / pitch;
  scrollRow(row, (step > 0 ? Math.ceil(items) : Math.floor(items)) * pitch);
}

function scrollRow(row: HTMLElement, to: number) {
  const isStill = document.documentElement.dataset.motion === 'off';
  row.scrollTo({ left: isRightToLeft(row) ? -to : to, behavior: isStill ? 'instant' : 'smooth' });
}

/**
 * The distance between the starts of two neighbours. What has none, such as a time axis,
 * moves by most of its width.
 */
function pitchOf(row: HTMLElement) {
  const [first, second] = [...row.querySelectorAll(ITEM)]
    // A card can hold buttons of its own.
    .filter((item) => !row.contains(item.parentElement!.closest(ITEM)))
    .map((item) => item.getBoundingClientRect());
  const pitch =
    first && second && Math.abs(isRightToLeft(row) ? second.right - first.right : second.left - first.left);
  return pitch || 0.8 * (row.clientWidth - pinnedWidthOf(row));
}

export const isRightToLeft = (element: Element) => getComputedStyle(element).direction === 'rtl';
