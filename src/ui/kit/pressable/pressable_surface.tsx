import type { ReactNode } from 'react';
import type { FocusNode } from '../focus/focus_node.ts';
import type { ShapeVariant } from '../focus/focus_presets.ts';
import { TvFocusCard } from '../focus/tv_focus_card.tsx';
import { useKit } from '../kit_services.ts';
import { AppTheme } from '../theme/app_theme.ts';
import { useHold } from './hold.ts';
import styles from './pressable_surface.module.css';

export interface PressableSurfaceProps {
  /** Text and icons in `foreground` can be read on the white of a focused surface, too. */
  children: (focused: boolean, foreground: string) => ReactNode;
  /** Without it the surface is drawn, and takes the focus of a remote, but does nothing. */
  onTap?: (() => void) | undefined;
  /** Called for a long touch, a held OK or a right click. */
  onLongPress?: (() => void) | undefined;
  cornerRadius?: number;
  /** The remaining props apply to the television only. */
  shape?: ShapeVariant;
  autofocus?: boolean;
  showRing?: boolean | undefined;
  scrollAlignment?: number;
  onFocusChange?: ((focused: boolean) => void) | undefined;
  /** The node from the list that contains this item. */
  focusNode?: FocusNode | undefined;
  /** The accessible name, if the content has none. */
  label?: string | undefined;
  /** The state of a toggle or option. */
  pressed?: boolean | undefined;
  /** Announces the surface as one of several, of which `pressed` is the chosen one. */
  isChoice?: boolean;
}

/** A tappable surface that becomes a focusable card on a television. */
export function PressableSurface({
  children,
  onTap,
  onLongPress,
  cornerRadius = 16,
  label,
  pressed,
  isChoice = false,
  ...card
}: PressableSurfaceProps) {
  const { isTvDevice } = useKit().device;
  const hold = useHold(onLongPress);
  if (isTvDevice)
    return (
      <TvFocusCard
        onSelect={onTap}
        onLongPress={onLongPress}
        cornerRadius={cornerRadius}
        label={label}
        pressed={pressed}
        {...card}
      >
        {(focused) => children(focused, focused ? AppTheme.inkColour : '#fff')}
      </TvFocusCard>
    );
  return (
    // biome-ignore lint/a11y: cards hold what a <button> or <input> may not, other buttons included
    <div
      // Without an action it only shows something, and may hold a button of its own.
      role={isChoice ? 'radio' : onTap || pressed !== undefined ? 'button' : undefined}
      aria-label={label}
      aria-pressed={isChoice ? undefined : pressed}
      aria-checked={isChoice ? pressed : undefined}
      aria-disabled={(!onTap && (isChoice || pressed !== undefined)) || undefined}
      className={styles.surface}
      style={{ borderRadius: cornerRadius }}
      tabIndex={onTap ? 0 : -1}
      onClick={onTap}
      {...hold}
      onKeyDown={(event) => {
        if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
        event.preventDefault();
        if (!event.repeat) onTap?.();
      }}
    >
      {children(false, '#fff')}
    </div>
  );
}
