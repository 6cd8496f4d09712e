import { type CSSProperties, useEffect, useState } from 'react';
import styles from './button_names.module.css';

const REST_MS = 500;
/** Initials and counts do not say what a button does. */
const MOST_SIGNS = 3;
/** What is higher is a picture with its title beside it. */
const MOST_HEIGHT = 150;
/** Space for the line below a button. */
const LINE = 48;
/** A name whose middle is closer to the edge of the window lies against that edge. */
const HALF_NAME = 100;

interface ShownName {
  readonly text: string;
  readonly place: CSSProperties;
}

/**
 * Shows the name of a button that has only an icon, while the mouse or the keyboard rests on it. Anything
 * else gets one by `data-tip`.
 */
export function ButtonNames() {
  const [name, setName] = useState<ShownName | null>(null);
  useEffect(() => {
    let resting: Element | null = null;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const hide = () => {
      clearTimeout(timer);
      setName(null);
    };
    const rest = (target: EventTarget | null) => {
      const named =
        target instanceof Element
          ? target.closest<HTMLElement | SVGElement>('[data-tip], [aria-label]:is(button, a, [role])')
          : null;
      if (named === resting) return;
      hide();
      resting = named;
      if (named) timer = setTimeout(() => setName(nameOf(named)), REST_MS);
    };
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    addEventListener(
      'pointerover',
      ({ pointerType, target }) => rest(pointerType === 'mouse' ? target : null),
      options,
    );
    addEventListener(
      'focusin',
      ({ target }) => target instanceof Element && target.matches(':focus-visible') && rest(target),
      options,
    );
    for (const type of ['pointerdown', 'keydown', 'scroll', 'blur']) addEventListener(type, hide, options);
    return () => {
      listening.abort();
      clearTimeout(timer);
    };
  }, []);
  return (
    name && (
      <div className={styles.name} style={name.place} aria-hidden>
        {name.text}
      </div>
    )
  );
}

/** Returns null for a button that says its name itself, and for what is gone. */
function nameOf(element: HTMLElement | SVGElement): ShownName | null {
  const { tip } = element.dataset;
  const text = tip ?? element.getAttribute('aria-label')!;
  // biome-ignore lint/performance/useDomNodeTextContent: text that is hidden by its style does not count
  const shown = 'innerText' in element ? element.innerText.trim() : '';
  const { left, right, top, bottom, height } = element.getBoundingClientRect();
  if (!height || height > MOST_HEIGHT || shown === text || (!tip && shown.length > MOST_SIGNS)) return null;
  const middle = (left + right) / 2;
  return {
    text,
    place: {
      ...(bottom + LINE < innerHeight ? { top: bottom + 8 } : { bottom: innerHeight - top + 8 }),
      ...(middle < HALF_NAME
        ? { left: 8 }
        : middle > innerWidth - HALF_NAME
          ? { right: 8 }
          : { left: middle, translate: '-50%' }),
    },
  };
}
