import type { ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import styles from './frames.module.css';

interface FrameProps {
  cornerRadius: number;
  children: ReactNode;
}

/** Lengths follow the television's scale factor. */
export const TvFocusFrame = ({ selected, cornerRadius, children }: FrameProps & { selected: boolean }) => (
  <div className={styles.frame}>
    {children}
    <i
      className={`${styles.ring} ${styles.scaled} ${selected ? '' : styles.off}`}
      style={{ borderRadius: tvScaled(cornerRadius) }}
    />
  </div>
);

/** The child grows inside its frame. */
export const TvZoomFrame = ({ selected, cornerRadius, children }: FrameProps & { selected: boolean }) => (
  <TvFocusFrame selected={selected} cornerRadius={cornerRadius}>
    <div className={styles.clip} style={{ borderRadius: tvScaled(cornerRadius) }}>
      <div className={`${styles.zoom} ${selected ? styles.zoomed : ''}`}>{children}</div>
    </div>
  </TvFocusFrame>
);
