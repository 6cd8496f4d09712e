import { useTranslation } from 'react-i18next';
import { useRoute } from '#kit/navigation/route_context.ts';
import { DialogButton } from '#kit/overlays/dialog_button.tsx';
import { DialogButtons, DialogCard } from '#kit/overlays/dialog_card.tsx';
import styles from './sentrel_conflict_dialog.module.css';

/** Dark enough for white text. */
const AMBER = '#b45309';

/** Closes with true when the viewer wants to watch all the same. */
export function SentrelConflictDialog({ deviceName }: { deviceName: string | null }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <DialogCard
      glyph="television"
      colour={AMBER}
      title={t('streamSentrel.conflict')}
      text={t('streamSentrel.activeOn', { device: deviceName ?? '?' })}
    >
      <p className={styles.warning}>{t('streamSentrel.warning')}</p>
      <DialogButtons>
        <DialogButton
          kind="cancel"
          label={t('streamSentrel.cancel')}
          onPress={() => close(false)}
          autofocus
        />
        <DialogButton kind="confirm" label={t('streamSentrel.watchAnyway')} onPress={() => close(true)} />
      </DialogButtons>
    </DialogCard>
  );
}
