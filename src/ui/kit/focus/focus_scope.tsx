import { type FocusEvent, type ReactNode, useLayoutEffect, useRef } from 'react';
import { useKit } from '../kit_services.ts';
import { isTextField } from './caret.ts';
import { ensureVisible } from './ensure_visible.ts';
import { FocusArea } from './focus_area.tsx';
import { FocusKeeper } from './focus_keeper.ts';
import styles from './focus_scope.module.css';
import { nameFrame } from './frame_name.ts';

/**
 * Traps the focus and keys in a page or dialog while it is on top, and restores the focus when the one above
 * closes. On a television something inside is always focused, and unhandled arrows move the focus. Elsewhere the focus
 * rests on the frame, whose name a screen reader says, until something inside takes it.
 */
export function FocusScope({
  isOnTop,
  hasFrame = false,
  children,
}: {
  isOnTop: boolean;
  /** Becomes true when the frame of the page or dialog is there. */
  hasFrame?: boolean;
  children: ReactNode;
}) {
  const { isTvDevice } = useKit().device;
  const root = useRef<HTMLDivElement>(null);
  const last = useRef<HTMLElement | null>(null);
  const start = useRef<HTMLElement>(null);
  const hadRing = useRef(false);
  const keeper = useRef<FocusKeeper>(null);
  const frame = useRef<HTMLElement>(null);

  useLayoutEffect(() => {
    if (!isOnTop || isTvDevice) return;
    // An element focused by touch should not gain a ring just because the viewer typed in a dialog above it.
    last.current?.focus({ preventScroll: true, focusVisible: hadRing.current });
    // With nothing focused, the browser sends Space and the arrows to whatever was
    // clicked last, on the page below.
    if (!root.current!.contains(document.activeElement))
      (frame.current ?? start.current)!.focus({ preventScroll: true });
  }, [isOnTop, isTvDevice]);
  useLayoutEffect(() => {
    if (!hasFrame) return;
    const isFree = () => start.current !== null && document.activeElement === start.current;
    // Questions begin on their harmless button.
    if (isFree())
      root.current!.querySelector<HTMLElement>('button[data-autofocus]')?.focus({ preventScroll: true });
    return nameFrame(root.current!, (named) => {
      frame.current = named;
      if (isFree()) named.focus({ preventScroll: true });
    });
  }, [hasFrame]);
  useLayoutEffect(() => {
    if (!isOnTop || !isTvDevice) return;
    keeper.current ??= new FocusKeeper(root.current!);
    keeper.current.start();
    return () => keeper.current?.stop();
  }, [isOnTop, isTvDevice]);

  const handleFocus = ({ target }: FocusEvent<HTMLElement>) => {
    last.current = target === start.current ? null : target;
    hadRing.current = target.matches(':focus-visible');
    // A list only passes the focus on to one of its items, which has scrolled into view by now.
    const isList = target.matches('[data-focus-list]');
    if (isTvDevice && !isList && !target.closest('[data-scrolls-itself], [data-focus-rest]'))
      ensureVisible(target, { alignment: target.closest('[data-cell]') ? 0 : 'nearest', durationMs: 150 });
  };
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside
    <div
      ref={root}
      inert={!isOnTop}
      style={{ display: 'contents' }}
      onFocus={handleFocus}
      onContextMenu={(event) => {
        // The browser's own menu is of no use to a remote, except for pasting.
        if (isTvDevice && !isTextField(event.target)) event.preventDefault();
      }}
    >
      {!isTvDevice && <i ref={start} className={styles.rest} tabIndex={-1} />}
      {isTvDevice ? <FocusArea>{children}</FocusArea> : children}
    </div>
  );
}
