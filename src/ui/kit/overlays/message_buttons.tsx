import { type KeyboardEvent, useCallback, useLayoutEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useFocusServices } from '../focus/focus_services.ts';
import { useKit } from '../kit_services.ts';
import { AppIcon } from '../theme/app_icon.tsx';
import styles from './toast_host.module.css';

/**
 * The action of a toast or snack bar. On a television it takes the focus, since a remote cannot point at it.
 * Any key but OK closes the message and restores the focus.
 */
export function MessageButtons({
  label,
  onPress,
  onClose,
  hasCloseButton = false,
}: {
  label: string;
  onPress: () => void;
  onClose: () => void;
  hasCloseButton?: boolean;
}) {
  const { isTvDevice } = useKit().device;
  const { pressGuard } = useFocusServices();
  const { t } = useTranslation();
  const button = useRef<HTMLButtonElement>(null);
  const before = useRef<Element>(null);
  /** Runs at once, without waiting for the message to fade out. */
  const giveFocusBack = useCallback(() => {
    if (document.activeElement !== button.current) return;
    if (before.current instanceof HTMLElement) before.current.focus({ preventScroll: true });
    // The previous element is gone too, so the top page picks another.
    if (document.activeElement === button.current) button.current?.blur();
  }, []);
  useLayoutEffect(() => {
    if (!isTvDevice) return;
    before.current = document.activeElement;
    button.current?.focus();
    return giveFocusBack;
  }, [isTvDevice, giveFocusBack]);
  const handleKey = (event: KeyboardEvent) => {
    // The press that brought the message may still be held.
    if (event.repeat) event.preventDefault();
    else if (isTvDevice && event.key !== 'Enter') {
      event.preventDefault();
      giveFocusBack();
      onClose();
    }
  };
  const press = () => {
    if (isTvDevice && !pressGuard.accept()) return;
    giveFocusBack();
    onPress();
  };
  return (
    <>
      <button ref={button} type="button" className={styles.action} onClick={press} onKeyDown={handleKey}>
        {label}
      </button>
      {hasCloseButton && !isTvDevice && (
        <button type="button" className={styles.close} aria-label={t('common.close')} onClick={onClose}>
          <AppIcon glyph="close" size={18} />
        </button>
      )}
    </>
  );
}
