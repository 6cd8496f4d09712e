import type { ReactNode } from 'react';
import type { Glyph } from '../theme/app_icon.tsx';
import styles from './dialog_cards.module.css';
import { IconBadge } from './icon_badge.tsx';

/**
 * A dialog card with custom content, for `cardRoute`. Its text and buttons get the standard dialog styles.
 */
export const DialogCard = ({
  glyph,
  title,
  text,
  colour = 'var(--accent-colour)',
  children,
}: {
  glyph: Glyph;
  title: string;
  text?: string;
  colour?: string;
  children?: ReactNode;
}) => (
  <div className={styles.centre}>
    <section className={styles.card} style={{ '--dialog-colour': colour }} aria-label={title}>
      <IconBadge glyph={glyph} />
      <h2>{title}</h2>
      {text && <p className={styles.message}>{text}</p>}
      {children}
    </section>
  </div>
);

/** A row of buttons. Put the harmless choice first. */
export const DialogButtons = ({ children }: { children: ReactNode }) => (
  <div className={styles.buttons}>{children}</div>
);
