/*
 * Clears the viewing history after a confirmation and reports the outcome in a snack bar. The
 * profile's name serves only the text on the page; the call that clears is not given a profile.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useLibrary } from '#features/library';
import { useProfiles } from '#features/profiles';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { RowPage } from '#kit/controls/rows.tsx';
import { showConfirmDialog } from '#kit/overlays/show_confirm_dialog.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';

/**
 * Shared by the confirmation dialog and the snack bar after a failure.
 */
const DESTRUCTIVE = '#ef476f';

export function ClearHistoryScreen() {
  const { t } = useTranslation();
  const screen = useScreen();
  const { clearViewingHistory } = useLibrary();
  // Undefined without an active profile, and then the sentence that names it is left out.
  const profile = useNotifier(useProfiles().profiles, (p) => p.active?.name);
  const [isClearing, setIsClearing] = useState(false);
  const clear = async () => {
    const isSure = await showConfirmDialog(screen, {
      title: t('settings.clearHistory.confirmTitle'),
      message: t('settings.clearHistory.confirmBody'),
      confirmLabel: t('settings.clearHistory.confirm'),
      cancelLabel: t('settings.clearHistory.cancel'),
      colour: DESTRUCTIVE,
      icon: 'clearHistory',
    });
    // Declining ends here, with nothing cleared and no message.
    if (!isSure) return;
    // Set only after the answer, so the button does not look busy while the dialog is open.
    setIsClearing(true);
    // The result decides both the text and the colour of the message. The button is released
    // before the message appears.
    const isDone = await clearViewingHistory();
    setIsClearing(false);
    showSnackBar(screen, t(isDone ? 'settings.clearHistory.done' : 'settings.clearHistory.failed'), {
      durationMs: 4000,
      background: isDone ? '#04896a' : DESTRUCTIVE,
    });
  };
  return (
    <RowPage>
      <p>
        {t('settings.clearHistory.body')} {profile && t('settings.clearHistory.profile', { profile })}
      </p>
      <ActionButton
        variant="destructive"
        icon="clearHistory"
        label={t('settings.clearHistory.button')}
        busy={isClearing}
        onPress={() => void clear()}
      />
    </RowPage>
  );
}
