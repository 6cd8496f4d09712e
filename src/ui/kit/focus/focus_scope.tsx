import { type FocusEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { useKit } from '../kit_services.ts';
import { ensureVisible } from './ensure_visible.ts';
import { FocusArea } from './focus_area.tsx';
import { FocusKeeper } from './focus_keeper.ts';

/**
 * A page or dialog that keeps focus and keys to itself while it is on top. When one above it closes, the focus is
 * where it was. On a television something inside has it at all times, and arrows that nobody handled move it.
 */
export function FocusScope({ isOnTop, children }: { isOnTop: boolean; children: ReactNode }) {
  const { isTvDevice } = useKit().device;
  const root = useRef<HTMLDivElement>(null);
  const last = useRef<HTMLElement | null>(null);
  const hadRing = useRef(false);
  const keeper = useRef<FocusKeeper>(null);

  useLayoutEffect(() => {
    if (!isOnTop || isTvDevice) return;
    // What was touched gets no ring because something was typed above it since.
    last.current?.focus({ preventScroll: true, focusVisible: hadRing.current });
  }, [isOnTop, isTvDevice]);
  useLayoutEffect(() => {
    if (!isOnTop || !isTvDevice) return;
    keeper.current ??= new FocusKeeper(root.current!);
    keeper.current.start();
    return () => keeper.current?.stop();
  }, [isOnTop, isTvDevice]);

  const handleFocus = ({ target }: FocusEvent<HTMLElement>) => {
    last.current = target;
    hadRing.current = target.matches(':focus-visible');
    if (isTvDevice && !target.closest('[data-scrolls-itself], [data-focus-rest]'))
      ensureVisible(target, { alignment: 'nearest', durationMs: 150 });
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
    <div ref={root} inert={!isOnTop} style={{ display: 'contents' }} onFocus={handleFocus}>
      {isTvDevice ? <FocusArea>{children}</FocusArea> : children}
    </div>
  );
}
