import type { CSSProperties, ReactNode } from 'react';
import { useKit } from '../kit_services.ts';
import { tvScaled } from '../layout/tv_scale.ts';
import { DashedBorderPainter } from '../painters/painters.tsx';
import styles from './small_views.module.css';

/** The title of a sheet or section, followed by dimmed text on the same line. */
export function TitleLine({
  title,
  subtitle,
  inset,
}: {
  title: string;
  subtitle?: string | undefined;
  inset?: CSSProperties['padding'];
}) {
  const { isTvDevice } = useKit().device;
  return (
    <p className={`${styles.titleLine} ${isTvDevice ? styles.tv : ''}`} style={{ padding: inset }}>
      {title}
      {subtitle && <small>{`  ·  ${subtitle}`}</small>}
    </p>
  );
}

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

/** Above the events of one day; the red dot says that one of them is live. */
export const AgendaDayHeader = ({
  title,
  tvLayout = false,
  liveCount = 0,
}: {
  title: string;
  tvLayout?: boolean;
  liveCount?: number;
}) => (
  <h3 className={`${styles.dayHeader} ${tvLayout ? styles.tv : ''}`}>
    <span>{title}</span>
    {liveCount > 0 && <i />}
  </h3>
);

/** Marks an empty slot. */
export const DashedOutlineBox = ({ children, colour }: { children: ReactNode; colour: string }) => (
  <div className={styles.dashed}>
    {children}
    <DashedBorderPainter colour={colour} />
  </div>
);
