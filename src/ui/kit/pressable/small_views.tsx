import type { CSSProperties, ReactNode } from 'react';
import { useKit } from '../kit_services.ts';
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
