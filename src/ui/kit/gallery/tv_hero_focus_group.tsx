import { type FocusEvent, type ReactNode, useRef } from 'react';
import { type KeyHandler, TvKeyHandler } from '../focus/focus_area.tsx';
import { isOkKey, stepAlong } from '../focus/remote_keys.ts';
import styles from './tv_hero_focus_group.module.css';

/** Wraps a television hero's controls, tracking their focus and receiving the keys they do not handle. */
export function TvHeroFocusGroup({
  children,
  onLeft,
  onRight,
  onSelect,
  onFocusChange,
  accentColour,
}: {
  children: ReactNode;
  /** Called for the arrow against the reading direction. */
  onLeft?: (() => void) | undefined;
  onRight?: (() => void) | undefined;
  onSelect: () => void;
  onFocusChange: (focused: boolean) => void;
  accentColour: string;
}) {
  const root = useRef<HTMLDivElement>(null);
  const handleKey: KeyHandler = (event) => {
    const step = stepAlong('horizontal', event);
    const action = step < 0 ? onLeft : step > 0 ? onRight : isOkKey(event.key) ? onSelect : undefined;
    action?.();
    return !!action;
  };
  const reportFocus = (isIn: boolean) => (event: FocusEvent) => {
    if (!(event.relatedTarget instanceof Node && root.current?.contains(event.relatedTarget)))
      onFocusChange(isIn);
  };
  return (
    <TvKeyHandler onKey={handleKey}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it watches the elements inside */}
      <div ref={root} className={styles.group} onFocus={reportFocus(true)} onBlur={reportFocus(false)}>
        <i style={{ background: accentColour }} />
        {children}
      </div>
    </TvKeyHandler>
  );
}
