/*
 * Offers two ways to sign in on a television, side by side: a pairing code for a phone, and a form
 * for e-mail address and password. Where pairing is not offered, a card for creating an account
 * takes the first place. Neither way navigates onwards itself; both lead to a session, and the
 * page listens for that event to clear whatever lies above it. The pairing card owns a pairing
 * object for as long as it is mounted and draws itself from that object's state, including the
 * countdown of the current code.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { TvFeatureHighlights } from '#features/engagement';
import { useFocusNode } from '#kit/focus/focus_node.ts';
import { TvMiniLogo } from '#kit/focus/tv_controls.tsx';
import { LabeledPasswordInput } from '#kit/input/labeled_password_input.tsx';
import { LabeledTextInput } from '#kit/input/labeled_text_input.tsx';
import { TvPrimaryButton, TvSecondaryButton } from '#kit/input/tv_form_buttons.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { ErrorBox } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { TvQrTile } from '#kit/tv_dialogs/tv_qr_tile.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useAccounts } from '../../accounts_services.ts';
import { TvPairing, type TvPairingState } from '../../stores/tv_pairing.ts';
import { useAccountForm } from '../use_account_form.ts';
import { TvRegisterScreen } from './tv_register_screen.tsx';
import styles from './tv_sign_in_screen.module.css';
import { TvSteps } from './tv_steps.tsx';

/**
 * From this many seconds downwards the countdown is drawn as a warning.
 */
const LAST_SECONDS = 30;

/**
 * Sign-in on a television: through a phone that is already signed in, or with e-mail address and password.
 * The application moves on as soon as there is a session.
 */
export function TvSignInScreen() {
  const { t } = useTranslation();
  const { session } = useAccounts();
  const { navigator } = useScreen();
  // The effect hands the result of listen back to React, which runs it as the clean-up, so the
  // listener goes when the page does or when the session object changes.
  useEffect(
    () =>
      session.events.listen((event) => {
        // A phone can complete the sign-in while another page is open above this one.
        while (event === 'signedIn' && navigator.canPop) navigator.pop();
      }),
    [session, navigator],
  );
  // The offer is read inside the markup, but outside any branch, so the hook still runs on every
  // render as React requires.
  return (
    <main className={styles.page}>
      <header className={styles.header}>
        <TvMiniLogo size={40} />
        <strong>Korvello</strong>
        <i>·</i>
        <span>{t('pairing.tagline')}</span>
      </header>
      <div className={styles.ways}>
        {useOffer('pairing') ? <PairingCard /> : <NewAccountCard />}
        <EmailCard />
      </div>
      <TvFeatureHighlights />
    </main>
  );
}

/** Takes the place of the pairing code where no phone could use it. */
function NewAccountCard() {
  const { t } = useTranslation();
  return (
    <section className={styles.card} data-focus-column>
      <h2>{t('auth.newHere')}</h2>
      <div className={styles.welcome}>
        <AppIcon glyph="television" size={tvScaled(72)} colour="var(--light-accent-colour)" />
        <p>{t('auth.accountHere')}</p>
      </div>
      <CreateAccountButton autofocus />
    </section>
  );
}

/**
 * Autofocus is set only by the card without pairing; beside the pairing code the e-mail field
 * takes the first focus instead.
 */
function CreateAccountButton({ autofocus }: { autofocus?: boolean }) {
  const { t } = useTranslation();
  const { navigator } = useScreen();
  return (
    <TvSecondaryButton
      label={t('auth.createAccount')}
      autofocus={autofocus}
      onPressed={() => void navigator.push(<TvRegisterScreen />, fadeInRoute)}
    />
  );
}

function PairingCard() {
  const { t } = useTranslation();
  const { auth, session, featureHints, pairing: service } = useAccounts();
  // The initialiser runs once per mount, so later renders keep the same pairing and its code.
  // Building it in the body would replace the code with every render.
  const [pairing] = useState(
    () =>
      new TvPairing(service, async (refreshToken) => {
        // The session has to exist before the next two calls; if this rejects, neither of them
        // runs.
        await session.setSessionFromRefreshToken(refreshToken);
        featureHints.maybeShowFeatureHint('sync');
        // Not awaited, so a slow refresh does not hold up the end of the pairing.
        void auth.refreshMe();
      }),
  );
  // Leaving the card stops the pairing. The retry button calls start on the same object, so start
  // has to work more than once.
  useEffect(() => {
    pairing.start();
    return () => pairing.stop();
  }, [pairing]);
  // Redraws the card when the state changes. The first attempt shows a spinner; a retry shows the
  // busy button instead.
  const state = useNotifier(pairing, (p) => p.state);
  return (
    <section className={styles.card} data-focus-column>
      <h2>{t('pairing.pairWithPhone')}</h2>
      <div className={styles.picture}>
        {state.kind === 'waiting' ? (
          <TvQrTile text={state.qrData} size={200} />
        ) : state.kind === 'failed' || (state.kind === 'generating' && state.isRetry) ? (
          // The button stays mounted while busy, so that it keeps the focus if the sign-in fails.
          <TvPrimaryButton
            label={t('common.retry')}
            busy={state.kind === 'generating'}
            onPressed={() => state.kind === 'failed' && pairing.start()}
          />
        ) : (
          <Spinner size={28} />
        )}
      </div>
      <div className={styles.codeRow}>
        <output className={styles.code} dir="ltr" data-empty={state.kind !== 'waiting' || undefined}>
          {state.kind === 'waiting' ? state.code : '----'}
        </output>
        <PairingProgress state={state} />
      </div>
      <TvSteps steps={[t('pairing.scanStep'), t('pairing.openAppStep'), t('pairing.enterCodeStep')]} />
    </section>
  );
}

function PairingProgress({ state }: { state: TvPairingState }) {
  const { t } = useTranslation();
  switch (state.kind) {
    case 'generating':
      return <p>{t('pairing.generatingCode')}</p>;
    case 'waiting':
      // The key gives each code its own countdown. Without it, a new code would show the seconds
      // of the former one until the next tick.
      return <TimeLeft key={state.code} until={state.until} />;
    case 'paired':
      return <p>{t('pairing.tvPaired')}</p>;
    case 'failed':
      return (
        <p className={styles.error} role="alert">
          {t(state.error)}
        </p>
      );
  }
}

function TimeLeft({ until }: { until: number }) {
  const { t } = useTranslation();
  // Computed before the first render, so the right time is there at once and not after a second.
  const [seconds, setSeconds] = useState(() => secondsUntil(until));
  useEffect(() => {
    // Each tick reads the clock again instead of subtracting one, so late or skipped ticks do not
    // make the display drift.
    const timer = setInterval(() => setSeconds(secondsUntil(until)), 1000);
    return () => clearInterval(timer);
  }, [until]);
  // At 95 seconds the text reads 1:35 without a warning; at 30 it reads 0:30 with the icon and the
  // error style.
  const isEnding = seconds <= LAST_SECONDS;
  return (
    <p className={isEnding ? styles.error : undefined}>
      {isEnding && <AppIcon glyph="expected" size={tvScaled(18)} />}
      {t('pairing.waitingConnection')}
      {'  •  '}
      <time dir="ltr">{`${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`}</time>
    </p>
  );
}

/**
 * Rounds up, so 1200 ms left count as 2 seconds and zero appears only when the time is over. A
 * time in the past gives 0, never a negative number.
 */
const secondsUntil = (time: number) => Math.max(0, Math.ceil((time - Date.now()) / 1000));

function EmailCard() {
  const { t } = useTranslation();
  const { auth } = useAccounts();
  // With pairing this card takes the first focus and carries the button for a new account. Without
  // it, the other card does both, so one element asks for the focus either way.
  const hasPairing = useOffer('pairing');
  const [email, setEmail] = useState('');
  const [password, setPassword] = useState('');
  const form = useAccountForm();
  // Submitting the address moves on to the password, and submitting the password moves to the
  // button, so signing in still takes a press there.
  const [passwordField, button] = [useFocusNode(), useFocusNode()];

  const signIn = () => {
    // Used when the service refuses without a text of its own, and when the call rejects.
    const failure = t('auth.unableToConnect');
    // The address must hold more than spaces. The password is not trimmed, so one made of spaces
    // is sent as typed.
    return form.submit({
      fault: email.trim() && password ? null : t('auth.fillAllFields'),
      async send() {
        const result = await auth.signInWithEmail(email, password);
        // Null leaves the form busy, which keeps the button from sending again while the
        // application moves on.
        return result.success ? null : (result.errorMessage ?? failure);
      },
      failure,
    });
  };
  return (
    <section className={styles.card} data-focus-column>
      <h2>{t(hasPairing ? 'pairing.signInHeader' : 'auth.alreadyHaveAccount')}</h2>
      <div className={styles.fields}>
        <LabeledTextInput
          value={email}
          onChange={setEmail}
          label={t('auth.email')}
          leadingIcon="email"
          keyboardType="email"
          keyboardAction="next"
          onSubmitted={() => passwordField.requestFocus()}
          autofocus={hasPairing}
        />
        <LabeledPasswordInput
          value={password}
          onChange={setPassword}
          label={t('auth.password')}
          focusNode={passwordField}
          keyboardAction="done"
          onSubmitted={() => button.requestFocus()}
        />
        {form.message && <ErrorBox text={form.message.text} />}
        <TvPrimaryButton
          label={t('auth.signIn')}
          focusNode={button}
          busy={form.isBusy}
          onPressed={() => void signIn()}
        />
      </div>
      {hasPairing && (
        <div className={styles.create}>
          <CreateAccountButton />
        </div>
      )}
    </section>
  );
}
