import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { useEngagement } from '../../engagement_services.ts';
import { ADD_FAILED_REASONS, type AddFailureStats } from '../feedback_reasons.ts';
import {
  ChoiceChipGroup,
  FeedbackMessageField,
  FeedbackSendButton,
  FeedbackSheetFrame,
  ReachUsLinks,
  ReplyWishRow,
  useReasonChips,
} from './feedback_controls.tsx';
import { useSendFeedback } from './use_send_feedback.ts';

interface AddFailedProps {
  source: 'add_playlist' | 'onboarding';
  stats: AddFailureStats;
}

export const showAddFailedFeedbackSheet = (screen: ScreenContext, props: AddFailedProps) =>
  showAdaptiveSheet(screen, <AddFailedFeedbackSheet {...props} />);

function AddFailedFeedbackSheet({ source, stats }: AddFailedProps) {
  const { t } = useTranslation();
  const { feedback } = useEngagement();
  const chips = useReasonChips(ADD_FAILED_REASONS);
  const reasons = chips.selected;
  const [message, setMessage] = useState('');
  const [wantsReply, setWantsReply] = useState(true);
  const { isSending, send } = useSendFeedback();
  const submit = () =>
    void send({
      source,
      kind: 'add_failed',
      reasons,
      message,
      wantsReply,
      context: feedback.deviceContext(stats),
    });
  return (
    <FeedbackSheetFrame title={t('feedback.addFailed.sheetTitle')} body={t('feedback.addFailed.sheetBody')}>
      <ChoiceChipGroup {...chips} disabled={isSending} />
      <FeedbackMessageField
        value={message}
        onChange={setMessage}
        hint={t('feedback.addFailed.messageHint')}
        minLines={2}
        disabled={isSending}
      />
      <ReplyWishRow value={wantsReply} onChange={setWantsReply} />
      <FeedbackSendButton
        busy={isSending}
        onPress={reasons.length > 0 || message.trim() ? submit : undefined}
      />
      <ReachUsLinks />
    </FeedbackSheetFrame>
  );
}
