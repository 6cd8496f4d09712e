import { useEffect, useEffectEvent } from 'react';
import { useFocusServices } from './focus_services.ts';

/** Answers whether it dealt with Back. */
export type BackHandler = () => boolean;

/** What pages of the television do with Back before their shell leaves them. */
export class TvBackHandlers {
  #handlers: readonly BackHandler[] = [];

  /** On top; one that is in the list already moves there. */
  pushBackHandler(handler: BackHandler) {
    this.removeBackHandler(handler);
    this.#handlers = [...this.#handlers, handler];
  }

  removeBackHandler(handler: BackHandler) {
    this.#handlers = this.#handlers.filter((other) => other !== handler);
  }

  /** The newest is asked first; false when none of them dealt with it. */
  handleBack() {
    return [...this.#handlers].reverse().some((handler) => handler());
  }
}

/** While the component is there and active, Back asks it before the shell does anything. */
export function useTvBackHandler(handler: BackHandler, isActive = true) {
  const { backHandlers } = useFocusServices();
  const handle = useEffectEvent(handler);
  useEffect(() => {
    if (!isActive) return;
    const handleBack = () => handle();
    backHandlers.pushBackHandler(handleBack);
    return () => backHandlers.removeBackHandler(handleBack);
  }, [backHandlers, isActive]);
}
