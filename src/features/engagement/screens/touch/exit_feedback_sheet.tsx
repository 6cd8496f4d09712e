/*
 * Asks why somebody is leaving and hands the answer back through the route's `close`.
 * `useReasonChips` holds the chosen reasons while the message is kept here, and nothing is sent
 * from this sheet. Both buttons end in `finish`: skipping passes an empty result, continuing
 * passes the current one.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { EXIT_REASONS } from '../feedback_reasons.ts';
import styles from './feedback_controls.module.css';
import {
  ChoiceChipGroup,
  FeedbackMessageField,
  FeedbackSheetFrame,
  useReasonChips,
} from './feedback_controls.tsx';

/** Reasons in the order in which they were chosen; both empty when the question was skipped. */
export interface ExitSurveyResult {
  reasons: readonly string[];
  message: string;
}

/** The exit survey, for `showAdaptiveSheet`. Dismissing it returns nothing and cancels the deletion. */
export function ExitFeedbackSheet() {
  const { t } = useTranslation();
  const { close } = useRoute();
  // Holds exactly the props that `ChoiceChipGroup` requires, so it is spread there as a whole.
  const chips = useReasonChips(EXIT_REASONS);
  const reasons = chips.selected;
  // Continue gets an action once a reason is chosen or the text is not blank; three spaces alone
  // leave it without one. The text is handed on untrimmed.
  const [message, setMessage] = useState('');
  const finish = (result: ExitSurveyResult) => close(result);
  return (
    <FeedbackSheetFrame title={t('feedback.exit.title')} body={t('feedback.exit.body')}>
      <ChoiceChipGroup {...chips} />
      <FeedbackMessageField
        value={message}
        onChange={setMessage}
        hint={t('feedback.exit.messageHint')}
        minLines={2}
      />
      <footer className={styles.exitButtons}>
        <ActionButton label={t('feedback.exit.skip')} onPress={() => finish({ reasons: [], message: '' })} />
        <ActionButton
          variant="primary"
          label={t('feedback.exit.continue')}
          onPress={reasons.length > 0 || message.trim() ? () => finish({ reasons, message }) : undefined}
        />
      </footer>
    </FeedbackSheetFrame>
  );
}
