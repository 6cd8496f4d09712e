/*
 * Wraps dialog fields in a form whose message is cleared by any edit, as change events bubble up
 * from the fields.
 */
import type { ReactNode } from 'react';
import type { AccountForm } from '../../use_account_form.ts';
import styles from './dialog_form.module.css';
import { FormMessage } from './form_message.tsx';

/** The fields of a dialog, with the validation error below them. */
export const DialogForm = ({
  form,
  onSubmit,
  children,
}: {
  form: AccountForm;
  onSubmit: () => void;
  children: ReactNode;
}) => (
  <form
    className={styles.form}
    noValidate
    onChange={form.clearMessage}
    onSubmit={(event) => {
      // Without this the browser would submit the form itself and reload the page.
      event.preventDefault();
      onSubmit();
    }}
  >
    {children}
    <FormMessage message={form.message} />
  </form>
);
