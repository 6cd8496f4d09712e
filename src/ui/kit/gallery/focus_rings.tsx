import type { ReactNode } from 'react';
import { tvScaled } from '../layout/tv_scale.ts';
import styles from './focus_rings.module.css';

/** Clips the child to the radius and draws a white ring over it while focused. */
export const FocusRingBox = ({
  focused,
  cornerRadius,
  children,
}: {
  focused: boolean;
  cornerRadius: number;
  children: ReactNode;
}) => (
  <div className={styles.frame}>
    <div className={styles.clip} style={{ borderRadius: tvScaled(cornerRadius) }}>
      {children}
    </div>
    {focused && <i className={styles.ring} style={{ borderRadius: tvScaled(cornerRadius) }} />}
  </div>
);

/** A focus ring for a read-only section. It is drawn just outside its parent. */
export const SectionFocusRing = () => <i className={styles.sectionRing} />;
