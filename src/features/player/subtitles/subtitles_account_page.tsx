import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toFailure } from '#core/services/failure.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { OptionRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { usePlayerServices } from '../player_services.ts';
import { NOT_LINKED, type SubtitlesAccountStatus } from './online_subtitles_service.ts';
import styles from './subtitle_account.module.css';
import { SubtitleLoginForm } from './subtitle_login_form.tsx';

/** The settings page that links or unlinks the subtitle account. */
export function SubtitlesAccountPage() {
  const { t } = useTranslation();
  const { onlineSubtitles, featureUsage } = usePlayerServices();
  const [status, setStatus] = useState<SubtitlesAccountStatus | null>(null);
  const [unlinking, setUnlinking] = useState<'running' | 'failed' | null>(null);
  useEffect(() => {
    void featureUsage.markFeatureUsed('onlineSubtitles');
    void onlineSubtitles.accountStatus().then(setStatus);
  }, [featureUsage, onlineSubtitles]);

  const disconnect = async () => {
    lightHaptic();
    setUnlinking('running');
    const failure = await onlineSubtitles.deleteAccount().catch(toFailure);
    setUnlinking(failure ? 'failed' : null);
    if (!failure) setStatus(NOT_LINKED);
  };
  if (!status)
    return (
      <div className={styles.loading}>
        <Spinner size={24} label={t('common.loading')} />
      </div>
    );
  return (
    <RowPage>
      <p>{t('settings.openSubtitles.hint')}</p>
      {status.configured ? (
        <>
          <RowGroup>
            <OptionRow
              icon="checkCircle"
              iconColour="var(--accent-colour)"
              label={t('settings.openSubtitles.connectedAs', { username: status.username ?? '' })}
            />
          </RowGroup>
          <ActionButton
            label={t('settings.openSubtitles.disconnect')}
            variant="destructive"
            busy={unlinking === 'running'}
            onPress={disconnect}
          />
        </>
      ) : (
        <SubtitleLoginForm onLinked={setStatus} />
      )}
      {unlinking === 'failed' && <ErrorBox text={t('error.INTERNAL_ERROR')} />}
    </RowPage>
  );
}
