import { useLayoutEffect, useRef, useState } from 'react';
import { useTvScaleFactor } from '#kit/layout/tv_scale.ts';

/** The distance of the card from the upper or lower edge, in design units, as in its styles. */
const EDGE = 48;

/**
 * For a card at the lower edge of a television, which must not cover the focus. Returns a ref for the card,
 * and whether it has to be at the upper edge instead.
 */
export function useClearOfFocus(isTvDevice: boolean) {
  const card = useRef<HTMLElement>(null);
  const [isRaised, setIsRaised] = useState(false);
  const edge = EDGE * useTvScaleFactor();
  // Listens no longer when the card goes: that moves the focus, too.
  useLayoutEffect(() => {
    if (!isTvDevice) return;
    const choose = () => {
      const focused = document.activeElement!;
      // A long list holds the focus itself and only marks one of its rows.
      const shown = focused.querySelector('[data-highlighted]') ?? focused;
      const { left, right, bottom } = shown.getBoundingClientRect();
      const place = card.current!.getBoundingClientRect();
      setIsRaised(left < place.right && right > place.left && bottom > innerHeight - place.height - 2 * edge);
    };
    choose();
    // The page scrolls after the focus has moved.
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    for (const type of ['focusin', 'keyup', 'scroll']) addEventListener(type, choose, options);
    return () => listening.abort();
  }, [isTvDevice, edge]);
  return { card, isRaised };
}
