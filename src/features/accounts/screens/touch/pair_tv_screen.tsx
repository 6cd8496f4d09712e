/*
 * Pairs a television by having the signed-in user type or confirm the code that it displays.
 * `openTvPairing` is the way in: it turns guests away with a dialog and otherwise pushes the
 * pairing screen and waits for its result. That screen keeps the code, the error and the progress
 * itself, while the frame around it depends only on the width of the layout.
 */
import { type FormEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { FormTextField } from '#kit/input/form_text_field.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useRoute } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { DialogButton } from '#kit/overlays/dialog_button.tsx';
import { DialogButtons, DialogCard } from '#kit/overlays/dialog_card.tsx';
import { cardRoute } from '#kit/overlays/dialog_frame.tsx';
import { IconBadge } from '#kit/overlays/icon_badge.tsx';
import { KeyHint } from '#kit/overlays/key_hint.tsx';
import { PageFrame } from '#kit/pages/page_frame.tsx';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { type ScreenContext, useScreen } from '#kit/screen_context.ts';
import { type AccountsServices, useAccounts } from '../../accounts_services.ts';
import { pairingCodeOf, pairingCodeSoFar, pairingErrorText } from '../../services/tv_pairing_api.ts';
import { AuthPrimaryButton } from './form/auth_buttons.tsx';
import styles from './pair_tv_screen.module.css';

/**
 * Signs a television in to this phone's account and returns whether that succeeded. A code from a link is
 * only filled in, never submitted, because anybody can send a link.
 */
export async function openTvPairing(
  screen: ScreenContext,
  { session }: Pick<AccountsServices, 'session'>,
  code = '',
) {
  const { navigator } = screen;
  // Checked before the screen is pushed, so a guest never gets to see a field for the code.
  if (session.currentSession()?.user.is_anonymous) {
    await navigator.push(<GuestRefusal />, cardRoute);
    return false;
  }
  // Only the button on the success page closes with `true`. Leaving by the back button gives no
  // value, which counts as not paired.
  return (await navigator.push(<PairTvScreen initialCode={code} />, fadeInRoute)) === true;
}

/** A guest has no account that a second device could sign in to. */
function GuestRefusal() {
  const { t } = useTranslation();
  const { close } = useRoute();
  return (
    <DialogCard glyph="television" title={t('auth.guestTvTitle')} text={t('auth.guestTvBody')}>
      <DialogButtons>
        <DialogButton kind="confirm" label={t('common.close')} onPress={() => close()} autofocus />
      </DialogButtons>
    </DialogCard>
  );
}

function PairTvScreen({ initialCode }: { initialCode: string }) {
  const { t } = useTranslation();
  const { pairing, featureUsage, featureHints } = useAccounts();
  const { isWideLayout } = useLayoutMetrics();
  const screen = useScreen();
  const { close } = useRoute();
  // The code from a link is normalised once, on the first render; later edits belong to the user.
  const [code, setCode] = useState(() => pairingCodeOf(initialCode));
  // Goes from `open` to `busy`, and from there to `paired`, or back to `open` when the request
  // fails. The form is replaced by the success page only in `paired`.
  const [state, setState] = useState<'open' | 'busy' | 'paired'>('open');
  const [error, setError] = useState<string | null>(null);

  const pair = async (event: FormEvent) => {
    event.preventDefault();
    // Drops a second submit while a code is still being checked, so that it is not sent twice.
    if (state === 'busy') return;
    // Read again from the field, since on a narrow layout the text is kept just as it was typed
    // and may be incomplete.
    const wanted = pairingCodeOf(code);
    if (!wanted) return setError(t('pairing.enterCodeRequired'));
    setState('busy');
    setError(null);
    try {
      await pairing.validateCode(wanted);
      // Reached only when the code was accepted, so a failed attempt does not count as use of the
      // feature.
      featureUsage.markFeatureUsed('pairTv');
      featureHints.maybeShowFeatureHint('sync');
      setState('paired');
    } catch (failure) {
      ignoreExpectedFailure(failure);
      // The typed code is left in the field, so the user can correct it and try again.
      setError(t(pairingErrorText(failure, 'phone')));
      setState('open');
    }
  };
  // A change of layout swaps the component type, and React then mounts the content anew. The code
  // and the state survive because they are held here and not inside the frame.
  const Frame = isWideLayout ? WideFrame : PageFrame;
  return (
    <Frame title={t('pairing.pairTv')}>
      {state === 'paired' ? (
        <section className={styles.content} style={{ '--dialog-colour': 'var(--good-colour)' }} role="status">
          <IconBadge glyph="check" />
          <h2>{t('pairing.tvPaired')}</h2>
          <p>{t('pairing.tvConnectedClose')}</p>
          <AuthPrimaryButton label={t('pairing.done')} onPress={() => screen.isMounted() && close(true)} />
        </section>
      ) : (
        <form className={styles.content} noValidate onSubmit={(event) => void pair(event)}>
          <IconBadge glyph="television" />
          <h2>{t('pairing.connectYourTv')}</h2>
          <p>{t(initialCode ? 'pairing.enterCodeScan' : 'pairing.enterCodeRequired')}</p>
          <div className={styles.code}>
            <FormTextField
              value={code}
              onChange={(text) => {
                // A wide layout formats the code while it is being typed. A narrow one leaves the
                // text alone and relies on the normalising in `pair`.
                setCode(isWideLayout ? pairingCodeSoFar(text) : text);
                // The message was about the previous text, so it goes with the first edit.
                setError(null);
              }}
              label={t('pairing.code')}
              hint="ABCD-1234"
              type="code"
              action="done"
            />
          </div>
          {error && <ErrorBox text={error} />}
          <AuthPrimaryButton label={t('pairing.pairTv')} isBusy={state === 'busy'} />
          {isWideLayout && <KeyHint keyLabel={t('pairing.enterKey')} action={t('pairing.toPair')} />}
        </form>
      )}
    </Frame>
  );
}

/** In a large window, shows a centred card with the code field focused. */
function WideFrame({ title, children }: { title: string; children: ReactNode }) {
  const { t } = useTranslation();
  const { close } = useRoute();
  const card = useRef<HTMLElement>(null);
  // Runs once after mounting, when the children are already in the document. The success page has
  // no input, and then nothing is focused.
  useEffect(() => card.current?.querySelector('input')?.focus(), []);
  return (
    <div className={styles.wide}>
      <IconButton glyph="back" label={t('common.back')} onPress={() => close()} />
      <main ref={card} className={styles.card} aria-label={title}>
        {children}
      </main>
    </div>
  );
}
