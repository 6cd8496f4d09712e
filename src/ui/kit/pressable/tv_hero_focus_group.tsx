/*
 * Turns the keys of a remote into three actions, and reports when focus enters or leaves the group
 * as a whole. Both work on the same wrapper: keys arrive through `TvKeyHandler`, focus events
 * bubble up from the children.
 */
import { type FocusEvent, type ReactNode, useRef } from 'react';
import { type KeyHandler, TvKeyHandler } from '../focus/focus_area.tsx';
import { isOkKey, stepAlong } from '../focus/remote_keys.ts';
import styles from './tv_hero_focus_group.module.css';

/** The controls of a television hero: watches their focus, and gets the keys that they leave. */
export function TvHeroFocusGroup({
  children,
  onLeft,
  onRight,
  onSelect,
  onFocusChange,
  accentColour,
}: {
  children: ReactNode;
  /** Against the reading direction. */
  onLeft?: (() => void) | undefined;
  onRight?: (() => void) | undefined;
  onSelect: () => void;
  onFocusChange: (focused: boolean) => void;
  accentColour: string;
}) {
  const root = useRef<HTMLDivElement>(null);
  const handleKey: KeyHandler = (event) => {
    const step = stepAlong('horizontal', event);
    // The sign of the step picks the side; OK counts only when the step is 0. Without a matching
    // callback the result is false, so the key is not claimed here.
    const action = step < 0 ? onLeft : step > 0 ? onRight : isOkKey(event.key) ? onSelect : undefined;
    action?.();
    return !!action;
  };
  const tell = (isIn: boolean) => (event: FocusEvent) => {
    // Moving between two children also fires blur and focus. `relatedTarget` is the other end of
    // that move, so nothing is told while it lies inside the group.
    if (!(event.relatedTarget instanceof Node && root.current?.contains(event.relatedTarget)))
      onFocusChange(isIn);
  };
  return (
    <TvKeyHandler onKey={handleKey}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside */}
      <div ref={root} className={styles.group} onFocus={tell(true)} onBlur={tell(false)}>
        <i style={{ background: accentColour }} />
        {children}
      </div>
    </TvKeyHandler>
  );
}
