/*
 * Lets a viewer report a problem with the remote by choosing one reason, or carry on with a phone
 * through a QR code. `source` selects the form, and the device context taken at the start goes
 * into both ways. Sending moves from the pressed reason to a result: success replaces the grid
 * with a confirmation, anything else leaves it in place with an error. The handoff card runs its
 * own request beside this and is shown only when pairing is on offer.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvFocusScope } from '#kit/focus/tv_focus_list.tsx';
import { TvKeyHintBar } from '#kit/focus/tv_key_hints.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvQrTile } from '#kit/tv_dialogs/tv_qr_tile.tsx';
import { TvOptionRow, TvPillButton } from '#kit/tv_dialogs/tv_rows.tsx';
import { TvTwoColumnGrid } from '#kit/tv_dialogs/tv_two_column_grid.tsx';
import { useOffer } from '#kit/use_offer.ts';
import { useEngagement } from '../../engagement_services.ts';
import {
  type Feedback,
  type FeedbackHandoff,
  type FeedbackSendResult,
  feedbackResultMessage,
} from '../../services/feedback_service.ts';
import {
  ADD_FAILED_REASONS,
  type AddFailureStats,
  type FeedbackReason,
  TV_PROBLEM_REASONS,
} from '../feedback_reasons.ts';
import styles from './tv_feedback_panel.module.css';

/**
 * The keys double as the `source` that is sent, and the type of the `source` prop derives from
 * them. A new form therefore needs just an entry here, with texts for its title, subtitle and
 * reasons.
 */
const FORMS = {
  tv_settings: {
    kind: 'bug',
    reasons: TV_PROBLEM_REASONS,
    title: 'tvV2.settings.feedback.title',
    subtitle: 'tvV2.settings.feedback.sub',
  },
  tv_onboarding: {
    kind: 'add_failed',
    reasons: ADD_FAILED_REASONS,
    title: 'feedback.addFailed.sheetTitle',
    subtitle: 'feedback.addFailed.sheetBody',
  },
} as const;

export interface TvFeedbackProps {
  source: keyof typeof FORMS;
  /**
   * Passed into the device context, so the figures travel with a sent reason and with the handoff
   * alike.
   */
  stats?: AddFailureStats;
}

/** Feedback without typing: one press sends a reason, and a QR code continues on the phone. */
export function TvFeedbackPanel({ source, stats }: TvFeedbackProps) {
  const { t } = useTranslation();
  const { feedback } = useEngagement();
  const hasPairing = useOffer('pairing');
  const { close } = useRoute();
  const { kind, reasons, title, subtitle } = FORMS[source];
  // The initialiser runs once, so the context stays the same object for the life of the panel.
  // `HandoffCard` has it among its effect dependencies; a fresh object on each render would
  // request another code while one is still pending. Later changes to `stats` are not picked up.
  const [context] = useState(() => feedback.deviceContext(stats));
  // Holds the reason instead of a flag, so that the pressed row alone can change its label to
  // "sending".
  const [sending, setSending] = useState<FeedbackReason | null>(null);
  const [result, setResult] = useState<FeedbackSendResult | null>(null);

  const send = async (reason: FeedbackReason) => {
    // The rows stay pressable during a request, so this drops further presses until the answer is
    // in.
    if (sending) return;
    setSending(reason);
    // Takes away the error of the previous attempt while the new one runs.
    setResult(null);
    const outcome = await feedback.sendFeedback({ source, kind, reasons: [reason], context });
    setSending(null);
    setResult(outcome);
    if (outcome === 'sent') lightHaptic();
  };
  const backHint = (actionText: string) => ({ keyLabel: t('tvV2.key.back'), actionText });
  // After a success the grid is gone and nothing is left to send, so the OK hint goes and Back
  // reads as closing instead of cancelling.
  const hints =
    result === 'sent'
      ? [backHint(t('common.close'))]
      : [{ keyLabel: 'OK', actionText: t('tvV2.settings.feedback.hintSend') }, backHint(t('common.cancel'))];
  return (
    <TvFocusScope>
      <div className={styles.page}>
        <main>
          <header>
            <h1>{t(title)}</h1>
            <p>{t(subtitle)}</p>
          </header>
          {result === 'sent' ? (
            <div className={styles.sent} role="status">
              <h2>
                <AppIcon glyph="checkCircle" size={tvScaled(36)} colour="var(--good-colour)" />
                {t('feedback.sent')}
              </h2>
              {hasPairing && <p>{t('feedback.tv.sentBody')}</p>}
              <TvPillButton label={t('common.close')} autofocus onActivate={() => close()} />
            </div>
          ) : (
            <div>
              <TvTwoColumnGrid columnGap={12} rowGap={12}>
                {reasons.map((reason) => (
                  <TvOptionRow
                    key={reason}
                    label={t(reason === sending ? 'feedback.sending' : `feedback.reason.${reason}`)}
                    autofocus={reason === reasons[0]}
                    onActivate={() => void send(reason)}
                  />
                ))}
              </TvTwoColumnGrid>
              {result && (
                <p className={styles.error} role="alert">
                  {t(feedbackResultMessage(result))}
                </p>
              )}
            </div>
          )}
          {hasPairing && <HandoffCard source={source} context={context} />}
        </main>
        <TvKeyHintBar hints={hints} />
      </div>
    </TvFocusScope>
  );
}

/**
 * Requests a code as soon as it appears and shows a spinner, the code, or a message with a retry
 * button.
 */
function HandoffCard({ source, context }: Pick<Feedback, 'source' | 'context'>) {
  const { t } = useTranslation();
  const { feedback } = useEngagement();
  // 'waiting' means a request is due or running, null that it brought no code, and an object is
  // the finished handoff. Both 'waiting' and an object are truthy, so the markup tests `isWaiting`
  // before it reads `url`.
  const [handoff, setHandoff] = useState<FeedbackHandoff | 'waiting' | null>('waiting');
  const isWaiting = handoff === 'waiting';
  // Starts a request whenever the state turns to 'waiting': on mounting and after a retry. The
  // answer makes `isWaiting` false, so the effect runs once more and does nothing. The retry
  // button therefore only has to set the state.
  useEffect(() => {
    if (isWaiting) void feedback.createFeedbackHandoff({ source, context }).then(setHandoff);
  }, [feedback, source, context, isWaiting]);
  return (
    <aside className={styles.handoff}>
      {handoff && (
        <div className={styles.code}>
          {isWaiting ? <Spinner size={32} /> : <TvQrTile text={handoff.url} size={170} />}
        </div>
      )}
      <h2>{t('tvV2.settings.feedback.moreTitle')}</h2>
      <p>{t(handoff ? 'tvV2.settings.feedback.moreBody' : 'feedback.tv.phoneError')}</p>
      {!handoff && <TvPillButton label={t('feedback.tv.retry')} onActivate={() => setHandoff('waiting')} />}
      {handoff && !isWaiting && <small dir="ltr">{handoff.url.replace(/^https?:\/\//, '')}</small>}
    </aside>
  );
}
