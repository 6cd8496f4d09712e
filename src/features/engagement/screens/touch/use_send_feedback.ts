/*
 * Sends one feedback record and turns the outcome into a toast, for a form that shows `isSending`
 * and calls `send`. The result decides both the text and whether the route closes with `true`.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showErrorToast, showSuccessToast } from '#kit/overlays/toasts.ts';
import { useScreen } from '#kit/screen_context.ts';
import { useEngagement } from '../../engagement_services.ts';
import { type Feedback, feedbackResultMessage } from '../../services/feedback_service.ts';

/** Closes the form once its feedback is sent. After a failure it stays filled, to be sent again. */
export function useSendFeedback() {
  const { t } = useTranslation();
  const { feedback } = useEngagement();
  const screen = useScreen();
  const { close } = useRoute();
  const [isSending, setIsSending] = useState(false);
  const send = async (record: Feedback) => {
    // Set before the request starts, so the form can lock itself while the answer is pending.
    setIsSending(true);
    lightHaptic();
    const result = await feedback.sendFeedback(record);
    const text = t(feedbackResultMessage(result, record.wantsReply));
    if (result === 'sent') {
      // `isSending` stays true on this path, which keeps the form locked until the route has
      // closed. Resetting it would allow a second press on feedback already sent.
      showSuccessToast(screen, text);
      close(true);
    } else {
      setIsSending(false);
      showErrorToast(screen, text);
    }
  };
  return { isSending, send };
}
