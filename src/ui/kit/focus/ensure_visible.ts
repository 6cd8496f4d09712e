import { cubicBezier, easeOut } from 'motion/react';
import { EASE_OUT_CUBIC } from '../motion/curves.ts';
import { isRightToLeft } from './remote_keys.ts';

const easeOutCubic = cubicBezier(...EASE_OUT_CUBIC);

interface EnsureVisibleOptions {
  /**
   * The target position: 0 is the leading edge, 1 the trailing edge. 'nearest' scrolls as little as possible.
   */
  alignment: number | 'nearest';
  durationMs: number;
  ease?: (progress: number) => number;
}

/** Space kept around the element, with room for its focus ring. */
const MARGIN = 24;

/** The running scroll animation per element. A new one takes over from the current position. */
const running = new WeakMap<Element, number>();

/**
 * The rows of a television's page: whatever stands in its columns, which can lie inside each other. A heading belongs to
 * the row below. `TvMagnified` puts an element without a size around them.
 */
const ROW = '[data-rows] > :not([data-rows], [data-tv-scale], h2), [data-rows] > [data-tv-scale] > *';
export const rowAround = (element: Element | null | undefined) => element?.closest<HTMLElement>(ROW) ?? null;

/** The share of a screen that may stay empty below the last rows. */
const MOST_EMPTY = 1 / 3;

/**
 * Where a page stops for one of its rows. It stops where a row begins, so that nothing above is cut off.
 * The row comes to the top, unless it fits below the page's head or with the last rows on one screen. If these left too
 * much of the screen empty, the page ends with the last row at the bottom.
 */
function stopAt(row: HTMLElement, page: Element, target: Element) {
  const known = new Map<Element, number>();
  const pageTop = topOf(page, known);
  const height = page.clientHeight;
  const rows: HTMLElement[] = [];
  const ends: number[] = [];
  for (const each of page.querySelectorAll<HTMLElement>(ROW)) {
    const { offsetHeight } = each;
    if (offsetHeight === 0) continue;
    rows.push(each);
    ends.push(topOf(each, known) - pageTop + offsetHeight);
  }
  const index = rows.indexOf(row);
  if (index < 0 || ends[index]! <= height) return 0;
  // The space above a row belongs to it.
  const starts = [0, ...ends];
  const grid = page.querySelector<HTMLElement>('[data-cell]')?.parentElement;
  const end = Math.max(ends.at(-1)!, grid ? topOf(grid, known) - pageTop + grid.offsetHeight : 0);
  const last = starts.findIndex((start) => end - start <= height);
  const stop = starts[last < 0 ? index : Math.min(index, last)]!;
  if (stop + height - end > height * MOST_EMPTY) return end + MARGIN - height;
  makeRoom(page, stop + height);
  // Only a row that is higher than the page is left from its top.
  const targetEnd = topOf(target, known) - pageTop + (target as HTMLElement).offsetHeight + MARGIN;
  return target !== row && ends[index]! - stop > height ? Math.max(stop, targetEnd - height) : stop;
}

/**
 * In the page as it was laid out, because a hero moves while the page scrolls. Rows share the boxes around them, so those
 * are looked up once and `known` from then on.
 */
function topOf(element: Element | null, known = new Map<Element, number>()): number {
  if (!(element instanceof HTMLElement)) return 0;
  const top = known.get(element) ?? element.offsetTop + topOf(element.offsetParent, known);
  known.set(element, top);
  return top;
}

/** Lengthens a page, so that its last rows can come to the top. */
function makeRoom(page: Element, height: number) {
  const missing = height - page.scrollHeight;
  const end = page.lastElementChild as HTMLElement;
  if (missing > 0) end.style.marginBottom = `${(Number.parseFloat(end.style.marginBottom) || 0) + missing}px`;
}

/**
 * Where a grid stops for one of its cells: the cell's row comes to the top, and the first one below as much of the head as
 * there is room for. If that consists of rows, only the grid's heading stays.
 */
function stopAtCell(cell: HTMLElement, page: Element) {
  const pageTop = topOf(page);
  const top = topOf(cell) - pageTop;
  if (cell.offsetTop > MARGIN) return top - MARGIN;
  const bottom = top + cell.offsetHeight;
  const least = Math.max(0, bottom + MARGIN - page.clientHeight);
  const above = [...page.querySelectorAll<HTMLElement>(ROW)].at(-1);
  if (least === 0 || !above) return least;
  const start = topOf(above) - pageTop + above.offsetHeight;
  return bottom - start <= page.clientHeight ? start : top - MARGIN;
}

/**
 * Scrolls the element's ancestors until it is visible. A page that consists of rows (`data-rows`) stops where
 * one of them begins.
 */
export function ensureVisible(
  element: Element,
  { alignment, durationMs, ease = easeOutCubic }: EnsureVisibleOptions,
) {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  let row = rowAround(element);
  let cell = alignment === 'nearest' ? null : element.closest<HTMLElement>('[data-cell]');
  // How far the inner scroll views will have moved the element.
  let movedX = 0;
  let movedY = 0;
  for (let view = element.parentElement; view; view = view.parentElement) {
    // The browser knows the style at once, but has to look up each of the sizes.
    const { overflowX, overflowY } = getComputedStyle(view);
    const isWide = isScrolled(overflowX) && view.scrollWidth > view.clientWidth;
    const isHigh = isScrolled(overflowY) && view.scrollHeight > view.clientHeight;
    if (!isWide && !isHigh) continue;
    const frame = view.getBoundingClientRect();
    const [fromLeft, toLeft] = [left - movedX - frame.left, right - movedX - frame.left];
    const width = view.clientWidth;
    const x = !isWide
      ? 0
      : isRightToLeft(view)
        ? -distance(width - toLeft, width - fromLeft, width, alignment)
        : distance(fromLeft, toLeft, width, alignment);
    const [atX, atY] = [view.scrollLeft, view.scrollTop];
    let y = 0;
    if (isHigh && row && row !== view && view.contains(row)) {
      y = stopAt(row, view, element) - atY;
      row = null;
      cancelAnimationFrame(running.get(view) ?? 0);
    } else if (isHigh && cell && view.contains(cell)) {
      y = stopAtCell(cell, view) - atY;
      cell = null;
    } else if (isHigh)
      y = distance(top - movedY - frame.top, bottom - movedY - frame.top, view.clientHeight, alignment);
    if (!x && !y) continue;
    cancelAnimationFrame(running.get(view) ?? 0);
    const widest = view.scrollWidth - view.clientWidth;
    const [leftmost, rightmost] = isRightToLeft(view) ? [-widest, 0] : [0, widest];
    const toX = clamp(atX + x, leftmost, rightmost);
    const toY = clamp(atY + y, 0, view.scrollHeight - view.clientHeight);
    // What the upper edge cuts fades out.
    if (isHigh) view.toggleAttribute('data-cuts-top', toY > 0);
    movedX += toX - atX;
    movedY += toY - atY;
    if (toX === atX && toY === atY) continue;
    if (durationMs <= 0 || document.documentElement.dataset.motion === 'off') {
      view.scrollTo({ left: toX, top: toY, behavior: 'instant' });
      continue;
    }
    scroll(view, { x: atX, y: atY }, { x: toX, y: toY }, durationMs, ease);
  }
}

/**
 * Called when the focused element has got another place. Whoever uses keys looks at it, while a mouse or a finger may
 * have scrolled away from what it pressed.
 */
export function followFocused() {
  const { activeElement } = document;
  if (activeElement?.matches(':focus-visible'))
    ensureVisible(activeElement, { alignment: 'nearest', durationMs: 150 });
}

/**
 * Scrolls a list that tracks its own position in `place`. Reading the position from the element would
 * force a layout on every key.
 */
export function scrollDown(view: Element, place: { top: number }, to: number, durationMs: number) {
  cancelAnimationFrame(running.get(view) ?? 0);
  const from = place.top;
  const ease = (progress: number) => {
    const share = easeOut(progress);
    place.top = from + (to - from) * share;
    return share;
  };
  if (durationMs > 0 && to !== from && document.documentElement.dataset.motion !== 'off')
    scroll(view, { x: 0, y: from }, { x: 0, y: to }, durationMs, ease);
  else {
    view.scrollTop = to;
    place.top = to;
  }
}

const clamp = (value: number, least: number, most: number) => Math.max(least, Math.min(value, most));

const isScrolled = (overflow: string) => overflow === 'auto' || overflow === 'scroll';

function distance(start: number, end: number, view: number, alignment: number | 'nearest') {
  if (alignment !== 'nearest') return start - (view - (end - start)) * alignment;
  if (start < MARGIN || end - start > view - 2 * MARGIN) return start - MARGIN;
  return Math.max(0, end + MARGIN - view);
}

/** Starts on the next frame. */
function scroll(
  view: Element,
  from: { x: number; y: number },
  to: { x: number; y: number },
  durationMs: number,
  ease: (progress: number) => number,
) {
  const start = performance.now();
  const show = (now: number) => {
    const progress = Math.min(1, Math.max(0, (now - start) / durationMs));
    const share = ease(progress);
    view.scrollTo({
      left: from.x + (to.x - from.x) * share,
      top: from.y + (to.y - from.y) * share,
      behavior: 'instant',
    });
    if (progress < 1) running.set(view, requestAnimationFrame(show));
    else running.delete(view);
  };
  running.set(view, requestAnimationFrame(show));
}

/** Scrolls one view to a position. An axis that is left out stays where it is. */
export function animateScroll(
  view: Element,
  { left = view.scrollLeft, top = view.scrollTop }: { left?: number; top?: number },
  durationMs: number,
) {
  cancelAnimationFrame(running.get(view) ?? 0);
  const from = { x: view.scrollLeft, y: view.scrollTop };
  if (from.x === left && from.y === top) return;
  if (document.documentElement.dataset.motion === 'off') view.scrollTo({ left, top, behavior: 'instant' });
  else scroll(view, from, { x: left, y: top }, durationMs, easeOut);
}
