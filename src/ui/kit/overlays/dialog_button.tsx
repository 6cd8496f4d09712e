import { TvFocusCard } from '../focus/tv_focus_card.tsx';
import { useKit } from '../kit_services.ts';
import { Spinner } from '../motion/spinner.tsx';
import styles from './dialog_cards.module.css';

/** One of the buttons of a dialog, for touch, mouse and remote alike. */
export function DialogButton({
  kind,
  label,
  onPress,
  autofocus = false,
  isBusy = false,
  isEnabled = true,
}: {
  kind: 'cancel' | 'confirm';
  label: string;
  onPress: () => void;
  /** Set this on the harmless choice, where keys should start. */
  autofocus?: boolean;
  /** Shows a spinner instead of the label and ignores presses. */
  isBusy?: boolean;
  isEnabled?: boolean;
}) {
  const { isTvDevice } = useKit().device;
  const className = `${styles.button} ${styles[kind]}`;
  if (isTvDevice)
    return (
      <TvFocusCard
        shape="button"
        cornerRadius={14}
        autofocus={autofocus}
        onSelect={() => isEnabled && !isBusy && onPress()}
      >
        {(focused) => (
          <span className={`${className} ${focused ? styles.focused : ''}`}>
            {isBusy ? <Spinner size={20} /> : label}
          </span>
        )}
      </TvFocusCard>
    );
  return (
    <button
      type="button"
      className={className}
      disabled={!isEnabled || isBusy}
      aria-busy={isBusy}
      aria-label={label}
      data-autofocus={autofocus || undefined}
      onClick={onPress}
      // The press that opened the dialog may still be held.
      onKeyDown={(event) => event.repeat && /^(Enter| )$/.test(event.key) && event.preventDefault()}
    >
      {isBusy ? <Spinner size={20} /> : label}
    </button>
  );
}
