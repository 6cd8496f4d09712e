import type { ReactNode } from 'react';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import styles from './search_section.module.css';

/** A titled block of the search sheet. */
export const SearchSection = ({
  title,
  leading,
  note,
  action,
  children,
}: {
  title: string;
  leading?: ReactNode;
  /** Dimmed, after the title. */
  note?: ReactNode;
  action?: { label: string; onTap: () => void } | undefined;
  children: ReactNode;
}) => (
  <section className={styles.section} aria-label={title}>
    <header>
      {leading}
      <h2>{title}</h2>
      <span className={styles.note}>{note}</span>
      {action && (
        <PressableSurface shape="button" showRing cornerRadius={8} onTap={action.onTap}>
          {() => <span className={styles.action}>{action.label}</span>}
        </PressableSurface>
      )}
    </header>
    {children}
  </section>
);

/** A row that scrolls sideways, out to the edges of the sheet. */
export const Strip = ({ children }: { children: ReactNode }) => (
  <div className={styles.strip}>{children}</div>
);
