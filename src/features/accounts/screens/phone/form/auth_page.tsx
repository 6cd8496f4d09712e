import type { FormEvent, ReactNode } from 'react';
import styles from './auth_page.module.css';

/**
 * The page of a form, readable in every window. It scrolls when the keyboard leaves little room, and what stands
 * between two `<AuthSpace />` lies in the middle when there is more.
 */
export function AuthPage({
  header,
  entryMs = 0,
  onEdit,
  onSubmit,
  children,
}: {
  /** Stays while the form scrolls. */
  header?: ReactNode;
  /** How long the elements take to come in, one after the other: see `Entering`. */
  entryMs?: number;
  /** Something was typed or chosen, the language too: what was said about the form no longer fits. */
  onEdit?: () => void;
  onSubmit: () => void;
  children: ReactNode;
}) {
  const submit = (event: FormEvent) => {
    event.preventDefault();
    onSubmit();
  };
  return (
    <main className={styles.page} style={{ '--entry-time': `${entryMs}ms` }} onChange={onEdit}>
      {header}
      <div className={`${styles.scroller} ${header ? styles.belowHeader : ''}`}>
        <form className={styles.content} noValidate onSubmit={submit}>
          {children}
        </form>
      </div>
    </main>
  );
}

export const AuthSpace = ({ weight }: { weight: number }) => (
  <i className={styles.space} style={{ flexGrow: weight }} />
);

/** Rises into its place after the delay. */
export const Entering = ({
  delayMs,
  className = '',
  children,
}: {
  delayMs: number;
  className?: string | undefined;
  children: ReactNode;
}) => (
  <div className={`${styles.entering} ${className}`} style={{ '--entry-delay': `${delayMs}ms` }}>
    {children}
  </div>
);
