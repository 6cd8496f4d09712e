import { AnimatePresence, motion, useIsPresent } from 'motion/react';
import { type ReactNode, useEffect } from 'react';
import { AuthScreen, TvSignInScreen } from '../../features/accounts/index.ts';
import { OfflinePage } from '../../features/downloads/index.ts';
import { OnboardingScreen } from '../../features/onboarding/index.ts';
import { FirstPlaylistScreen } from '../../features/playlists/index.ts';
import { ProfileSelection } from '../../features/profiles/index.ts';
import { useNotifier } from '../../ui/kit/use_notifier.ts';
import { PhoneShell } from '../phone/phone_shell.tsx';
import { useServices } from '../services.ts';
import { TvShell } from '../tv/tv_shell.tsx';
import styles from './app_shell.module.css';
import type { AppPage } from './app_start.ts';
import { Splash } from './splash.tsx';

/** The page below all others: whatever `appStart` has decided. */
export function AppShell() {
  const { appStart } = useServices();
  const page = useNotifier(appStart, (start) => start.page);
  useEffect(() => {
    if (appStart.page.kind === 'opening') void appStart.decide();
  }, [appStart]);
  const isSplash = page.kind === 'opening' || page.kind === 'splash' || page.kind === 'coldStart';
  return (
    <div className={styles.ground}>
      <AnimatePresence initial={false}>
        <motion.div
          // One splash goes over into the next without a change of its logo.
          key={isSplash ? 'splash' : page.kind}
          className={styles.page}
          // One after the other: many of these pages have a logo, each in another place.
          initial={{ opacity: 0 }}
          animate={{ opacity: 1, transition: { duration: 0.35, delay: 0.15, ease: 'easeOut' } }}
          exit={{
            opacity: 0,
            pointerEvents: 'none',
            zIndex: 1,
            transition: { duration: 0.2, ease: 'easeIn' },
          }}
        >
          <UntilItLeaves>
            <ShownPage page={page} />
          </UntilItLeaves>
        </motion.div>
      </AnimatePresence>
    </div>
  );
}

/** While a page fades away it takes no keys any more, and leaves the focus to the next one. */
function UntilItLeaves({ children }: { children: ReactNode }) {
  return (
    <div style={{ display: 'contents' }} inert={!useIsPresent()}>
      {children}
    </div>
  );
}

function ShownPage({ page }: { page: AppPage }): ReactNode {
  const { appStart, coldStartProgress, device } = useServices();
  switch (page.kind) {
    case 'opening':
      return <Splash isBare />;
    case 'splash':
      return <Splash />;
    case 'coldStart':
      return <Splash progress={coldStartProgress} />;
    case 'intro':
      return <OnboardingScreen onDone={() => appStart.finishIntro()} />;
    case 'signIn':
      return device.isTvDevice ? (
        <TvSignInScreen />
      ) : (
        <AuthScreen
          onSignedIn={() => appStart.completeSignIn()}
          onRegistered={(displayName) => appStart.beginSetUp(displayName)}
        />
      );
    case 'offline':
      return <OfflinePage onBackOnline={() => void appStart.decide()} />;
    case 'postRegistration':
      return (
        <FirstPlaylistScreen onDone={(isAdded) => appStart.finishSetUp({ isPlaylistSkipped: !isAdded })} />
      );
    case 'profilePicker':
      return <ProfileSelection onChosen={(id) => void appStart.chooseProfile(id)} />;
    case 'mainShell':
      return device.isTvDevice ? <TvShell /> : <PhoneShell />;
  }
}
