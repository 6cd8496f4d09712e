import type { ReactNode } from 'react';
import type { ShapeVariant } from '../focus/focus_presets.ts';
import { TvFocusCard } from '../focus/tv_focus_card.tsx';
import { useKit } from '../kit_services.ts';
import styles from './adaptive_focus_card.module.css';

/**
 * Wraps a card in a row: it adds nothing for touch, a hover effect for a mouse, and focus on a television.
 * The child handles taps and clicks itself.
 */
export function AdaptiveFocusCard({
  children,
  cornerRadius = 16,
  onSelect,
  onLongPress,
  shape,
}: {
  children?: ReactNode;
  cornerRadius?: number;
  onSelect?: (() => void) | undefined;
  onLongPress?: (() => void) | undefined;
  shape: ShapeVariant;
}) {
  const { isTvDevice } = useKit().device;
  if (isTvDevice)
    return (
      <TvFocusCard onSelect={onSelect} onLongPress={onLongPress} cornerRadius={cornerRadius} shape={shape}>
        {children}
      </TvFocusCard>
    );
  return (
    <div className={styles.card} style={{ borderRadius: cornerRadius }}>
      {children}
    </div>
  );
}
