/*
 * Draws a label whose look comes from two independent choices: the variant decides the colours and
 * the border, the device decides the usual sizes. Sizes given by the caller replace the usual ones
 * one at a time, and all of them pass through `tvScaled`.
 */
import type { CSSProperties } from 'react';
import { useKit } from '../kit_services.ts';
import { tvScaled } from '../layout/tv_scale.ts';
import styles from './tag_pill.module.css';

interface TagPillProps {
  label: string;
  variant: 'filled' | 'outlined' | 'glass';
  /** The fill colour, or the text and outline colour. The glass variant ignores it. */
  colour?: string;
  fontSize?: number | undefined;
  horizontalInset?: number | undefined;
  verticalInset?: number | undefined;
  letterSpacing?: number;
  cornerRadius?: number | undefined;
}

/** A small label in capitals. */
export function TagPill({
  label,
  variant,
  colour = 'var(--accent-colour)',
  fontSize,
  horizontalInset,
  verticalInset,
  letterSpacing = 0,
  cornerRadius = 999,
}: TagPillProps) {
  const { isTvDevice } = useKit().device;
  // The order is font size, horizontal inset, vertical inset. Without own sizes, a television gets
  // a font of 16 and a padding of 6 by 14, other devices 11 and 4 by 10. The defaults are applied
  // with `??`, so an inset of 0 is respected.
  const [usualSize, usualAcross, usualDown] = isTvDevice ? [16, 14, 6] : [11, 10, 4];
  const variantStyles: Record<TagPillProps['variant'], CSSProperties> = {
    filled: { background: colour, color: '#fff' },
    outlined: {
      background: '#000000a6',
      color: colour,
      border: `1px solid color-mix(in srgb, ${colour} 85%, transparent)`,
    },
    glass: { background: '#ffffff1a', color: '#fff', border: '1px solid #ffffff26' },
  };
  return (
    <span
      className={styles.tagPill}
      style={{
        ...variantStyles[variant],
        padding: `${tvScaled(verticalInset ?? usualDown)} ${tvScaled(horizontalInset ?? usualAcross)}`,
        borderRadius: tvScaled(cornerRadius),
        fontSize: tvScaled(fontSize ?? usualSize),
        letterSpacing: tvScaled(letterSpacing),
      }}
    >
      {label}
    </span>
  );
}
