import styles from './dialog_cards.module.css';

/** One of the two buttons of a dialog, for touch, mouse and remote alike. */
export function DialogButton({
  kind,
  label,
  onPress,
  autofocus = false,
}: {
  kind: 'cancel' | 'confirm';
  label: string;
  onPress: () => void;
  autofocus?: boolean;
}) {
  return (
    <button
      type="button"
      className={`${styles.button} ${styles[kind]}`}
      // biome-ignore lint/a11y/noAutofocus: a remote starts at the harmless choice
      autoFocus={autofocus}
      onClick={onPress}
      // The press that opened the dialog may still be held.
      onKeyDown={(event) => event.repeat && event.key === 'Enter' && event.preventDefault()}
    >
      {label}
    </button>
  );
}
