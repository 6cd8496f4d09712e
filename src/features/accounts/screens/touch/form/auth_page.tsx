import type { FormEvent, ReactNode } from 'react';
import styles from './auth_page.module.css';

/**
 * A page for a form that fits every window size. It scrolls when the keyboard leaves little room; with room
 * to spare, the content between two `<AuthSpace />` is centred.
 */
export function AuthPage({
  header,
  entryMs = 0,
  onEdit,
  onSubmit,
  children,
}: {
  /** Stays in place while the form scrolls. */
  header?: ReactNode;
  /** Duration of the staggered entry animation: see `Entering`. */
  entryMs?: number;
  /** Called on any input, including a change of language, so that an outdated message can be cleared. */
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

/** Slides up into place after the delay. */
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
