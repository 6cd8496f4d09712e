/*
 * Collects a kind, a message, attachments and a wish for a reply, and passes them as one record to
 * `useSendFeedback`. The fields live in this component's state, so they survive a failed attempt.
 * While `isSending` is true, the chips, the message and the attachments are disabled and the close
 * button has no action. The hook closes the form after a success.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { useKeyboardInset } from '#kit/layout/keyboard_inset.ts';
import { useBackInterceptor, useRoute } from '#kit/navigation/route_context.ts';
import { useEngagement } from '../../engagement_services.ts';
import { AttachmentStrip } from './attachment_strip.tsx';
import {
  ChoiceChipGroup,
  FeedbackMessageField,
  FeedbackSendButton,
  ReachUsLinks,
  ReplyWishRow,
} from './feedback_controls.tsx';
import styles from './feedback_screen.module.css';
import { useSendFeedback } from './use_send_feedback.ts';

/**
 * Also the order of the chips. Each value completes a `feedback.kind` translation key and is sent
 * as the record's `kind`.
 */
const KINDS = ['bug', 'idea', 'question', 'other'] as const;

/** The feedback form. With a `handoffCode` it continues what a television began. */
export function FeedbackScreen({ handoffCode }: { handoffCode?: string | undefined }) {
  const { t } = useTranslation();
  const { feedback } = useEngagement();
  const { close } = useRoute();
  // One kind is set at any time, starting with 'bug'. The chips get `[kind]` as their selection
  // and `setKind` as their toggle, so pressing the chosen chip again keeps it instead of clearing
  // it.
  const [kind, setKind] = useState<(typeof KINDS)[number]>('bug');
  const [message, setMessage] = useState('');
  const [attachments, setAttachments] = useState<readonly Blob[]>([]);
  const [wantsReply, setWantsReply] = useState(false);
  const { isSending, send } = useSendFeedback();
  // Active for the same span in which the close button has no action, so that the form is not left
  // halfway through a request.
  useBackInterceptor(() => true, isSending);

  const submitFeedback = () => {
    // Read at the press, not when the form opens. The screen name tells a form continued from a
    // television from one opened in the settings, while `source` is 'settings' in both cases.
    const context = feedback.deviceContext({ screen: handoffCode ? 'tv_qr_app' : 'settings' });
    void send({ source: 'settings', kind, message, wantsReply, context, handoffCode, attachments });
  };
  // The keyboard inset is a hook called inside the markup. An early return placed above this line
  // would change the order of hooks between renders.
  return (
    <div className={styles.page} style={{ paddingBottom: useKeyboardInset() }}>
      <header>
        <IconButton glyph="close" label={t('common.close')} onPress={isSending ? undefined : () => close()} />
        <h1>{t('feedback.title')}</h1>
      </header>
      <main>
        <p>{t(handoffCode ? 'feedback.fromTv' : 'feedback.intro')}</p>
        <ChoiceChipGroup
          ids={KINDS}
          selected={[kind]}
          labelOf={(id) => t(`feedback.kind.${id}`)}
          onToggle={setKind}
          disabled={isSending}
        />
        <FeedbackMessageField
          value={message}
          onChange={setMessage}
          hint={t(kind === 'bug' ? 'feedback.messageHintBug' : 'feedback.messageHint')}
          minLines={5}
          disabled={isSending}
        />
        <AttachmentStrip attachments={attachments} onChange={setAttachments} disabled={isSending} />
        <ReplyWishRow value={wantsReply} onChange={setWantsReply} />
        <ReachUsLinks />
      </main>
      <footer>
        <FeedbackSendButton busy={isSending} onPress={message.trim() ? submitFeedback : undefined} />
      </footer>
    </div>
  );
}
