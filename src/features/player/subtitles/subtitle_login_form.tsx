import { type FormEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toFailure } from '#core/services/failure.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { FormPasswordField, FormTextField } from '#kit/input/form_text_field.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { usePlayerServices } from '../player_services.ts';
import { SubtitleCredentialsRejectedError, type SubtitlesAccountStatus } from './online_subtitles_service.ts';
import styles from './subtitle_account.module.css';

interface SubtitleLoginFormProps {
  onLinked: (status: SubtitlesAccountStatus) => void;
  onCancel?: () => void;
  /** The stored login has just been refused. */
  wasRejected?: boolean;
}

/** Links the viewer's subtitle account, in the settings and in the player's search sheet. */
export function SubtitleLoginForm({ onLinked, onCancel, wasRejected = false }: SubtitleLoginFormProps) {
  const { t } = useTranslation();
  const { onlineSubtitles } = usePlayerServices();
  const screen = useScreen();
  const [username, setUsername] = useState('');
  const [password, setPassword] = useState('');
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState<'invalidCredentials' | 'loginFailed' | null>(
    wasRejected ? 'invalidCredentials' : null,
  );

  const save = async (event?: FormEvent) => {
    event?.preventDefault();
    if (isBusy || !username.trim() || !password) return;
    lightHaptic();
    setIsBusy(true);
    setError(null);
    const result = await onlineSubtitles.saveAccount(username.trim(), password).catch(toFailure);
    setIsBusy(false);
    if (result instanceof Error)
      setError(result instanceof SubtitleCredentialsRejectedError ? 'invalidCredentials' : 'loginFailed');
    else if (screen.isMounted()) onLinked(result);
  };
  return (
    <form className={styles.form} onSubmit={save}>
      <FormTextField
        hint={t('settings.openSubtitles.username')}
        type="login"
        action="next"
        value={username}
        onChange={setUsername}
      />
      <FormPasswordField
        hint={t('settings.openSubtitles.password')}
        action="done"
        value={password}
        onChange={setPassword}
        invalid={error === 'invalidCredentials'}
      />
      {error && <p role="alert">{t(`playerControls.onlineSubtitles.${error}`)}</p>}
      <div className={styles.buttons}>
        {onCancel && <ActionButton label={t('common.cancel')} onPress={isBusy ? undefined : onCancel} />}
        <ActionButton
          label={t('settings.openSubtitles.save')}
          variant="primary"
          busy={isBusy}
          onPress={save}
        />
      </div>
    </form>
  );
}
