import { answersKeys, canHoldFocus, focusablesIn, giveFocus } from './focusables.ts';
import { consume, directionOf, isTvActivateKey } from './remote_keys.ts';

const SETTLE = 'settlefocus';

/**
 * Places the focus in content that has just appeared, without waiting for the keeper to notice the change.
 */
export const settleFocus = () => void dispatchEvent(new Event(SETTLE));

/** An element's position in each of its ancestors, used to find a neighbour after it is removed. */
interface Place {
  readonly element: HTMLElement;
  readonly around: readonly { readonly element: HTMLElement; readonly x: number; readonly y: number }[];
}

/**
 * Keeps the focus on the top page at all times, because a remote does nothing without it. When the focused
 * element is removed, disabled or hidden, its nearest neighbour is focused before the next frame. While
 * nothing is focusable, as on a loading page, the area holds the focus until content arrives.
 */
export class FocusKeeper {
  #last: Place | null = null;
  /** An element focused as a fallback. A later `autofocus` may still take the focus from it. */
  #guess: Element | null = null;
  readonly #knownAutofocus = new WeakSet<Element>();
  #stop: (() => void) | null = null;

  constructor(private readonly root: HTMLElement) {}

  /** Called when the page becomes the top one. */
  start() {
    const observer = new MutationObserver((changes) =>
      this.#check(changes.some(({ type }) => type === 'attributes')),
    );
    observer.observe(this.root, {
      subtree: true,
      childList: true,
      attributes: true,
      attributeFilter: ['disabled', 'hidden', 'inert', 'tabindex', 'data-autofocus'],
    });
    // An element hidden by CSS loses the focus at the next paint, and this event is the only sign of it.
    const checkSoon = ({ relatedTarget }: FocusEvent) => {
      const check = () => this.#stop && this.#check();
      const isMoving = relatedTarget instanceof HTMLElement && !isRest(relatedTarget);
      // The target may be hidden by now, but asking that before the next frame would compute all styles twice.
      if (isMoving) requestAnimationFrame(() => isHeld(document.activeElement) || check());
      else queueMicrotask(check);
    };
    addEventListener('focusin', this.#remember);
    addEventListener('focusout', checkSoon);
    const checkNow = () => this.#check();
    addEventListener(SETTLE, checkNow);
    addEventListener('keydown', this.#handleKey, true);
    this.#stop = () => {
      observer.disconnect();
      removeEventListener('focusin', this.#remember);
      removeEventListener('focusout', checkSoon);
      removeEventListener(SETTLE, checkNow);
      removeEventListener('keydown', this.#handleKey, true);
    };
    // When the page is on top again, the focus returns to where it was unless the content was replaced.
    if (this.#last && canHoldFocus(this.#last.element)) this.#takeAutofocus();
    this.#check();
  }

  stop() {
    this.#stop?.();
    this.#stop = null;
  }

  /**
   * Skips the visibility check for unrelated insertions and removals, because it
   * forces a style recalculation.
   */
  #check(canBeHidden = true) {
    const wanted = this.#takeAutofocus();
    const focused = document.activeElement;
    const isLost = canBeHidden ? !isHeld(focused) : !isSomewhere(focused);
    if (!isLost && !this.root.contains(focused)) return;
    const isResting = focused instanceof HTMLElement && isRest(focused);
    const isFree = isResting || focused === this.#guess || (isLost && !this.#canReturn());
    if (wanted && isFree) giveFocus(wanted);
    else if (isLost || isResting) {
      const isFirst = !this.#last;
      // If an area is holding the focus, the next target is looked for inside that area.
      const next = this.#next((isResting && focused.parentElement) || this.root);
      if (next && next !== focused) giveFocus(next);
      if (isFirst) this.#guess = next;
    }
  }

  /**
   * Whether what the viewer had focused is still there, as after a click beside everything. Content that arrives
   * at that moment must not take the focus.
   */
  #canReturn() {
    const last = this.#last?.element;
    return !!last && last !== this.#guess && canHoldFocus(last);
  }

  /** Each autofocus element is honoured only once. */
  #takeAutofocus() {
    const fresh = [...this.root.querySelectorAll<HTMLElement>('[data-autofocus]')].filter(
      (element) => !this.#knownAutofocus.has(element) && canHoldFocus(element),
    );
    for (const element of fresh) this.#knownAutofocus.add(element);
    return fresh[0];
  }

  /** Returns the last focused element, or else its nearest neighbour. */
  #next(area: HTMLElement): HTMLElement | null {
    const { element: last, around = [] } = this.#last ?? {};
    if (last && area.contains(last) && canHoldFocus(last)) return last;
    for (const { element, x, y } of around) {
      if (!area.contains(element) || element.closest('[inert], [hidden]')) continue;
      const { left, top } = element.getBoundingClientRect();
      const next = nearest(focusablesIn(element), left + x, top + y) ?? restOf(element);
      if (next) return next;
    }
    // The initial focus goes to the page's content, not its navigation.
    const first = focusablesIn(area).find((element) => !element.closest('nav'));
    return first ?? [...area.querySelectorAll<HTMLElement>('[data-focus-rest]')].find(canHoldFocus) ?? null;
  }

  readonly #remember = ({ target }: FocusEvent) => {
    if (
      !(target instanceof HTMLElement) ||
      !this.root.contains(target) ||
      isRest(target) ||
      !answersKeys(target)
    )
      return;
    const { left, right, top, bottom } = target.getBoundingClientRect();
    const around = [];
    for (let element = target.parentElement; element; element = element.parentElement) {
      const box = element.getBoundingClientRect();
      around.push({ element, x: (left + right) / 2 - box.left, y: (top + bottom) / 2 - box.top });
      if (element === this.root) break;
    }
    this.#last = { element: target, around };
  };

  readonly #handleKey = (event: KeyboardEvent) => {
    const isArrow = !!directionOf(event.key);
    if (isArrow) this.#guess = null;
    if (isHeld(document.activeElement)) return;
    this.#check();
    // The key was meant for an element that no longer exists.
    if (isArrow || isTvActivateKey(event.key)) consume(event);
  };
}

const isSomewhere = (focused: Element | null) =>
  !!focused && focused !== document.body && answersKeys(focused);
const isHeld = (focused: Element | null) => isSomewhere(focused) && canHoldFocus(focused!);

/** `data-focus-rest` marks the element that holds the focus while its area has nothing focusable. */
const isRest = (element: HTMLElement) => element.dataset.focusRest !== undefined;
const restOf = (area: Element) =>
  [...area.querySelectorAll<HTMLElement>(':scope > [data-focus-rest]')].find(canHoldFocus);

function nearest(elements: readonly HTMLElement[], x: number, y: number) {
  let best: HTMLElement | null = null;
  let least = Number.POSITIVE_INFINITY;
  for (const element of elements) {
    const { left, right, top, bottom } = element.getBoundingClientRect();
    const distance = Math.hypot((left + right) / 2 - x, (top + bottom) / 2 - y);
    if (distance >= least) continue;
    best = element;
    least = distance;
  }
  return best;
}
