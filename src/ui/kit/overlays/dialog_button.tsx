import { TvFocusCard } from '../focus/tv_focus_card.tsx';
import { useKit } from '../kit_services.ts';
import styles from './dialog_cards.module.css';

/** One of the buttons of a dialog, for touch, mouse and remote alike. */
export function DialogButton({
  kind,
  label,
  onPress,
  autofocus = false,
}: {
  kind: 'cancel' | 'confirm';
  label: string;
  onPress: () => void;
  /** For the remote, which should start at the harmless choice. */
  autofocus?: boolean;
}) {
  const { isTvDevice } = useKit().device;
  const look = `${styles.button} ${styles[kind]}`;
  if (isTvDevice)
    return (
      <TvFocusCard shape="button" cornerRadius={14} autofocus={autofocus} onSelect={onPress}>
        {(focused) => <span className={`${look} ${focused ? styles.focused : ''}`}>{label}</span>}
      </TvFocusCard>
    );
  return (
    <button
      type="button"
      className={look}
      onClick={onPress}
      // The press that opened the dialog may still be held.
      onKeyDown={(event) => event.repeat && event.key === 'Enter' && event.preventDefault()}
    >
      {label}
    </button>
  );
}
