/*
 * Offers a guest two ways to a full account, by Google or by e-mail, and allows one attempt at a
 * time through `busyMethod`. The success message does not come from the buttons but from an effect
 * that watches the session stop being a guest's, so it also appears when a link completes the
 * upgrade. Failures are reported where the request was made.
 */
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { FcGoogle } from 'react-icons/fc';
import { Spinner } from '#kit/motion/spinner.tsx';
import { cardRoute } from '#kit/overlays/dialog_frame.tsx';
import { showSnackBar } from '#kit/overlays/snack_bars.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useAccounts } from '../../accounts_services.ts';
import { isTaken } from '../../services/taken.ts';
import { FAILED, SUCCEEDED } from './form/snack_bar_looks.ts';
import { useReturn } from './form/use_return.ts';
import { GuestEmailDialog, type GuestLogin } from './guest_email_dialog.tsx';
import styles from './guest_upgrade_card.module.css';

/** Upgrades a guest account to a full one. Renders nothing for other users. */
export function GuestUpgradeCard() {
  const { t } = useTranslation();
  const { auth, session } = useAccounts();
  const screen = useScreen();
  const isGuest = useNotifier(session, (s) => s.currentSession()?.user.is_anonymous === true);
  const [busyMethod, setBusyMethod] = useState<'google' | 'email' | null>(null);
  // Remembers the previous value across renders, so that the effect can tell an upgrade from a
  // user who was never a guest.
  const wasGuest = useRef(isGuest);
  // After Google's page has opened the card stays busy, and this callback is what makes the
  // buttons usable again.
  useReturn(busyMethod === 'google', () => setBusyMethod(null));

  useEffect(() => {
    // The upgrade can also be completed by a link from the browser or an e-mail.
    if (wasGuest.current && !isGuest && session.hasSession())
      showSnackBar(screen, t('auth.guestUpgradeDone'), SUCCEEDED);
    // Updated after the comparison, so one upgrade gives one message. A guest who merely signs out
    // gets none, because `hasSession` is checked as well.
    wasGuest.current = isGuest;
  }, [isGuest, session, screen, t]);

  const upgrade = async (method: 'google' | 'email', work: () => Promise<unknown>) => {
    setBusyMethod(method);
    try {
      await work();
      // The browser has opened; a link completes the upgrade.
      if (method === 'google') return;
    } catch (error) {
      showSnackBar(screen, t(isTaken(error) ? 'auth.guestUpgradeTaken' : 'auth.guestUpgradeFailed'), FAILED);
    }
    setBusyMethod(null);
  };
  const upgradeWithEmail = async () => {
    const login = await screen.navigator.push<GuestLogin>(<GuestEmailDialog />, cardRoute);
    // The dialog was cancelled, so nothing is sent and the card never becomes busy.
    if (!login) return;
    await upgrade('email', async () => {
      // A user who is still a guest after the call has to confirm the address first, hence the
      // hint to check the mail.
      const { isGuest: isUnconfirmed } = await auth.upgradeGuestWithEmail(login.email, login.password);
      if (isUnconfirmed) showSnackBar(screen, t('auth.guestUpgradeCheckEmail'), SUCCEEDED);
    });
  };

  // Must stay below the hooks. The component remains mounted while it renders nothing, which lets
  // the effect announce the upgrade.
  if (!isGuest) return null;
  return (
    <section className={styles.card}>
      <h2>
        <AppIcon glyph="shield" size={22} colour="var(--light-accent-colour)" />
        {t('auth.guestCardTitle')}
      </h2>
      <p>{t('auth.guestCardBody')}</p>
      <div>
        <button
          type="button"
          disabled={busyMethod !== null}
          onClick={() => void upgrade('google', () => auth.linkGoogleIdentity())}
        >
          {busyMethod === 'google' ? <Spinner size={18} /> : <FcGoogle size={18} aria-hidden />}
          {t('auth.continueWithGoogle')}
        </button>
        <button type="button" disabled={busyMethod !== null} onClick={() => void upgradeWithEmail()}>
          {busyMethod === 'email' ? <Spinner size={18} /> : <AppIcon glyph="email" size={18} />}
          {t('auth.guestWithEmail')}
        </button>
      </div>
    </section>
  );
}
