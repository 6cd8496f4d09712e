import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { selectionHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { EXIT_REASONS } from '../exit_reasons.ts';
import styles from './exit_feedback_sheet.module.css';

/** Reasons in the order in which they were chosen; both empty when the question was skipped. */
export interface ExitSurveyResult {
  reasons: readonly string[];
  message: string;
}

/** The exit survey, for `showAdaptiveSheet`. Dismissing it returns nothing and cancels the deletion. */
export function ExitFeedbackSheet() {
  const { t } = useTranslation();
  const { close } = useRoute();
  const [reasons, setReasons] = useState<readonly string[]>([]);
  const [message, setMessage] = useState('');
  const finish = (result: ExitSurveyResult) => close(result);
  const toggle = (reason: string) => {
    selectionHaptic();
    setReasons(reasons.includes(reason) ? reasons.filter((each) => each !== reason) : [...reasons, reason]);
  };
  return (
    <SheetSurface label={t('feedback.exit.title')}>
      <div className={styles.content}>
        <h2>{t('feedback.exit.title')}</h2>
        <p>{t('feedback.exit.body')}</p>
        <div className={styles.reasons}>
          {EXIT_REASONS.map((reason) => (
            <button
              key={reason}
              type="button"
              aria-pressed={reasons.includes(reason)}
              onClick={() => toggle(reason)}
            >
              {t(`feedback.reason.${reason}`)}
            </button>
          ))}
        </div>
        <textarea
          rows={2}
          maxLength={4000}
          value={message}
          placeholder={t('feedback.exit.messageHint')}
          aria-label={t('feedback.exit.messageHint')}
          onChange={({ target }) => setMessage(target.value)}
        />
        <footer>
          <ActionButton
            label={t('feedback.exit.skip')}
            onPress={() => finish({ reasons: [], message: '' })}
          />
          <ActionButton
            variant="primary"
            label={t('feedback.exit.continue')}
            onPress={reasons.length > 0 || message.trim() ? () => finish({ reasons, message }) : undefined}
          />
        </footer>
      </div>
    </SheetSurface>
  );
}
