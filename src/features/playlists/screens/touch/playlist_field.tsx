/*
 * Wraps a text or password input with a visible label and one line of feedback below it.
 */
import { FormPasswordField, FormTextField, type FormTextFieldProps } from '#kit/input/form_text_field.tsx';
import styles from './playlist_field.module.css';

/** One field of a playlist, with its name above and what is wrong with it below. */
export function PlaylistField({
  label,
  fault,
  note,
  type,
  ...field
}: Omit<FormTextFieldProps, 'label' | 'invalid'> & {
  label: string;
  fault?: string | undefined;
  note?: string | undefined;
}) {
  // The label goes to the input as well, which is why the visible one is hidden from screen
  // readers. An empty `fault` counts as none. While there is a fault it takes the place of the
  // note.
  const shown = { ...field, label, invalid: !!fault };
  return (
    <div className={styles.field}>
      <span aria-hidden>{label}</span>
      {type === 'password' ? (
        <FormPasswordField {...shown} />
      ) : (
        <FormTextField {...shown} {...(type && { type })} />
      )}
      {fault ? (
        <p className={styles.fault} role="alert">
          {fault}
        </p>
      ) : (
        note && <p>{note}</p>
      )}
    </div>
  );
}
