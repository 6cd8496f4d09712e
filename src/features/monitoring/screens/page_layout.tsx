import type { ReactNode } from 'react';
import styles from './page_layout.module.css';

/** Stacks a page's blocks. With a `glow` colour they enter one after another over a pulsing background. */
export const BlockColumn = ({ glow, children }: { glow?: string | undefined; children: ReactNode }) => (
  <div className={styles.column} data-tv-scale data-wide={glow ? '' : undefined} style={{ '--glow': glow }}>
    {children}
  </div>
);

/** Blocks side by side, equally tall: in equal shares, or three to two. */
export const BlockRow = ({ isUneven, children }: { isUneven?: boolean; children: ReactNode }) => (
  <div className={styles.row} data-uneven={isUneven || undefined}>
    {children}
  </div>
);

export const ScrollArea = ({
  bottomPadding = 32,
  children,
}: {
  bottomPadding?: number;
  children: ReactNode;
}) => (
  <div className={styles.scroller} style={{ paddingBottom: bottomPadding }}>
    {children}
  </div>
);
