import type { ReactNode } from 'react';
import styles from './dialog_form.module.css';
import { FormMessage } from './form_message.tsx';

/** The fields of a dialog, with the validation error below them. */
export const DialogForm = ({
  error,
  onEdit,
  onSubmit,
  children,
}: {
  error: string | null;
  /** Called on any input, so that an outdated error can be cleared. */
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
