import { cubicBezier } from 'motion/react';
import { isRightToLeft } from './remote_keys.ts';

export const EASE_OUT = cubicBezier(0, 0, 0.58, 1);
export const EASE_OUT_CUBIC = cubicBezier(0.215, 0.61, 0.355, 1);

interface EnsureVisibleOptions {
  /** Where in the view: 0 is its leading edge, 1 its trailing edge. 'nearest' moves just enough to show it whole. */
  alignment: number | 'nearest';
  durationMs: number;
  ease?: (progress: number) => number;
}

/** Free space beside an element that was just shown, so that it can grow and cast its shadow. */
const MARGIN = 24;

/** The scrolling that goes on in an element; the next one starts where it is. */
const running = new WeakMap<Element, number>();

/** Scrolls everything around the element until it can be seen. */
export function ensureVisible(
  element: Element,
  { alignment, durationMs, ease = EASE_OUT_CUBIC }: EnsureVisibleOptions,
) {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  // By how much the element will have moved once the views further in have scrolled.
  let movedX = 0;
  let movedY = 0;
  for (let view = element.parentElement; view; view = view.parentElement) {
    const hasWidth = view.scrollWidth > view.clientWidth;
    const hasHeight = view.scrollHeight > view.clientHeight;
    if (!hasWidth && !hasHeight) continue;
    const { overflowX, overflowY } = getComputedStyle(view);
    const frame = view.getBoundingClientRect();
    const across = alignment === 'nearest' || !isRightToLeft(view) ? alignment : 1 - alignment;
    const x =
      hasWidth && isScrolled(overflowX)
        ? distance(left - movedX - frame.left, right - movedX - frame.left, view.clientWidth, across)
        : 0;
    const y =
      hasHeight && isScrolled(overflowY)
        ? distance(top - movedY - frame.top, bottom - movedY - frame.top, view.clientHeight, alignment)
        : 0;
    if (!x && !y) continue;
    cancelAnimationFrame(running.get(view) ?? 0);
    const [atX, atY] = [view.scrollLeft, view.scrollTop];
    // The browser holds the position to what there is.
    view.scrollTo({ left: atX + x, top: atY + y, behavior: 'instant' });
    const [toX, toY] = [view.scrollLeft, view.scrollTop];
    movedX += toX - atX;
    movedY += toY - atY;
    if (toX === atX && toY === atY) continue;
    const isStill = document.documentElement.dataset.motion === 'off';
    if (durationMs <= 0 || isStill) continue;
    view.scrollTo({ left: atX, top: atY, behavior: 'instant' });
    scroll(view, { x: atX, y: atY }, { x: toX, y: toY }, durationMs, ease);
  }
}

/**
 * For lists that know where they are, which `place` goes on telling them: asking an element would make the browser lay
 * the page out for each key.
 */
export function scrollDown(view: Element, place: { top: number }, to: number, durationMs: number) {
  cancelAnimationFrame(running.get(view) ?? 0);
  const from = place.top;
  const ease = (progress: number) => {
    const share = EASE_OUT(progress);
    place.top = from + (to - from) * share;
    return share;
  };
  if (durationMs > 0 && document.documentElement.dataset.motion !== 'off')
    scroll(view, { x: 0, y: from }, { x: 0, y: to }, durationMs, ease);
  else {
    view.scrollTop = to;
    place.top = to;
  }
}

const isScrolled = (overflow: string) => overflow === 'auto' || overflow === 'scroll';

function distance(start: number, end: number, view: number, alignment: number | 'nearest') {
  if (alignment !== 'nearest') return start - (view - (end - start)) * alignment;
  if (start < MARGIN || end - start > view - 2 * MARGIN) return start - MARGIN;
  return Math.max(0, end + MARGIN - view);
}

/** From the next frame on. */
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
