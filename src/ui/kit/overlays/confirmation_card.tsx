import { useTranslation } from 'react-i18next';
import { useLayoutMetrics } from '../layout/layout_metrics.ts';
import { useRoute } from '../navigation/route_context.ts';
import type { Glyph } from '../theme/app_icon.tsx';
import { DialogButton } from './dialog_button.tsx';
import styles from './dialog_cards.module.css';
import { IconBadge } from './icon_badge.tsx';
import { KeyHint } from './key_hint.tsx';

export interface Confirmation {
  title: string;
  message: string;
  confirmLabel: string;
  cancelLabel: string;
  colour: string;
  icon: Glyph;
}

/** Closes its dialog with true after "confirm" and with false after "cancel". */
export function ConfirmationCard({ title, message, confirmLabel, cancelLabel, colour, icon }: Confirmation) {
  const { t } = useTranslation();
  const { isWideLayout } = useLayoutMetrics();
  const { close } = useRoute();
  return (
    <section
      className={`${styles.card} ${isWideLayout ? styles.wide : ''}`}
      style={{ '--dialog-colour': colour }}
      aria-label={title}
    >
      <IconBadge glyph={icon} />
      <h2>{title}</h2>
      <p className={styles.message}>{message}</p>
      <div className={styles.buttons}>
        <DialogButton kind="cancel" label={cancelLabel} onPress={() => close(false)} autofocus />
        <DialogButton kind="confirm" label={confirmLabel} onPress={() => close(true)} />
      </div>
      {isWideLayout && <KeyHint keyLabel={t('common.esc')} action={t('common.toCancel')} />}
    </section>
  );
}
