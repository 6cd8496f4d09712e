import { canHoldFocus, focusablesIn, giveFocus } from './focusables.ts';
import { consume, directionOf, isTvActivateKey } from './remote_keys.ts';

/** Where an element lay, as seen from everything around it: what is left of that tells where it was. */
interface Place {
  readonly element: HTMLElement;
  readonly around: readonly { readonly element: HTMLElement; readonly x: number; readonly y: number }[];
}

/**
 * Sees to it that something of the page on top has the focus at all times, because a remote without one is dead. When
 * the focused element goes, is disabled or hidden, its nearest neighbour gets it before the next picture. While
 * nothing can take it (a page that loads), the area keeps it itself and hands it on to what comes.
 */
export class FocusKeeper {
  #last: Place | null = null;
  /** Chosen without being asked for: an `autofocus` that comes later may still have the focus. */
  #guess: Element | null = null;
  readonly #knownAutofocus = new WeakSet<Element>();
  #stop: (() => void) | null = null;

  constructor(private readonly root: HTMLElement) {}

  /** The page has come to lie on top. */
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
    // Elements hidden by their style lose the focus when the browser next draws, with this event only.
    const checkSoon = () => queueMicrotask(() => this.#stop && this.#check());
    addEventListener('focusin', this.#remember);
    addEventListener('focusout', checkSoon);
    addEventListener('keydown', this.#handleKey, true);
    this.#stop = () => {
      observer.disconnect();
      removeEventListener('focusin', this.#remember);
      removeEventListener('focusout', checkSoon);
      removeEventListener('keydown', this.#handleKey, true);
    };
    // Back on top, the viewer goes on where he was, unless another page has taken its place.
    if (this.#last && canHoldFocus(this.#last.element)) this.#takeAutofocus();
    this.#check();
  }

  stop() {
    this.#stop?.();
    this.#stop = null;
  }

  /** What only comes or goes elsewhere hides nothing, and finding out would make the browser style the page each time. */
  #check(canBeHidden = true) {
    const wanted = this.#takeAutofocus();
    const focused = document.activeElement;
    const isLost = canBeHidden ? !isHeld(focused) : !isSomewhere(focused);
    if (!isLost && !this.root.contains(focused)) return;
    const isResting = focused instanceof HTMLElement && isRest(focused);
    if (wanted && (isLost || isResting || focused === this.#guess)) giveFocus(wanted);
    else if (isLost || isResting) {
      const isFirst = !this.#last;
      // What an area holds the focus for comes inside it, whatever had the focus before.
      const next = this.#next((isResting && focused.parentElement) || this.root);
      if (next && next !== focused) giveFocus(next);
      if (isFirst) this.#guess = next;
    }
  }

  /** Each element that wants to be the first is heard once. */
  #takeAutofocus() {
    const fresh = [...this.root.querySelectorAll<HTMLElement>('[data-autofocus]')].filter(
      (element) => !this.#knownAutofocus.has(element) && canHoldFocus(element),
    );
    for (const element of fresh) this.#knownAutofocus.add(element);
    return fresh[0];
  }

  /** What had the focus, else its nearest neighbour. */
  #next(area: HTMLElement): HTMLElement | null {
    const { element: last, around = [] } = this.#last ?? {};
    if (last && area.contains(last) && canHoldFocus(last)) return last;
    for (const { element, x, y } of around) {
      if (!area.contains(element) || element.closest('[inert], [hidden]')) continue;
      const { left, top } = element.getBoundingClientRect();
      const next = nearest(focusablesIn(element), left + x, top + y) ?? restOf(element);
      if (next) return next;
    }
    // A page is begun with what it shows, not with the way to other pages.
    const first = focusablesIn(area).find((element) => !element.closest('nav'));
    return first ?? [...area.querySelectorAll<HTMLElement>('[data-focus-rest]')].find(canHoldFocus) ?? null;
  }

  readonly #remember = ({ target }: FocusEvent) => {
    if (!(target instanceof HTMLElement) || !this.root.contains(target) || isRest(target)) return;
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
    // It was meant for something that is not there any more.
    if (isArrow || isTvActivateKey(event.key)) consume(event);
  };
}

const isSomewhere = (focused: Element | null) => !!focused && focused !== document.body;
const isHeld = (focused: Element | null) => isSomewhere(focused) && canHoldFocus(focused!);

/** A page marks what holds the focus of an area in which nothing can take it with `data-focus-rest`. */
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
