import type { ReactNode } from 'react';
import styles from './dialog_form.module.css';
import { FormMessage } from './form_message.tsx';

/** The fields of a dialog, with what is wrong about them below. */
export const DialogForm = ({
  error,
  onEdit,
  onSubmit,
  children,
}: {
  error: string | null;
  /** The error no longer fits. */
  onEdit: () => void;
  onSubmit: () => void;
  children: ReactNode;
}) => (
  <form
    className={styles.form}
    noValidate
    onChange={onEdit}
    onSubmit={(event) => {
      event.preventDefault();
      onSubmit();
    }}
  >
    {children}
    <FormMessage message={error === null ? null : { kind: 'error', text: error }} />
  </form>
);
