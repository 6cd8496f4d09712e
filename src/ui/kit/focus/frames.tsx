import type { CSSProperties, ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import styles from './frames.module.css';

interface FrameProps {
  cornerRadius: number;
  children: ReactNode;
}

/** A white 3 px ring without a fill. */
export const tvFocusRingDecoration = (cornerRadius: number): CSSProperties => ({
  border: `${tvScaled(3)} solid #fff`,
  borderRadius: tvScaled(cornerRadius),
});

/** Draws the ring over the child while `on` is true. */
export const FocusRingOverlay = ({ on, cornerRadius, children }: FrameProps & { on: boolean }) => (
  <div className={styles.frame}>
    {children}
    {on && <i className={styles.ring} style={tvFocusRingDecoration(cornerRadius)} />}
  </div>
);

/** Like `FocusRingOverlay`, but also clips the child to the radius. */
export const FocusRingBox = ({ focused, cornerRadius, children }: FrameProps & { focused: boolean }) => (
  <FocusRingOverlay on={focused} cornerRadius={cornerRadius}>
    <div className={styles.clip} style={{ borderRadius: tvScaled(cornerRadius) }}>
      {children}
    </div>
  </FocusRingOverlay>
);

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
