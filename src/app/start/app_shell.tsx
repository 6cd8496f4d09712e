import { AnimatePresence, motion, useIsPresent } from 'motion/react';
import { type ReactNode, useEffect } from 'react';
import { lazyPage } from '#kit/navigation/lazy_page.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';
import styles from './app_shell.module.css';
import type { AppPage } from './app_start.ts';
import { Splash } from './splash.tsx';

/** Renders the root page that `appStart` has decided on. */
export function AppShell() {
  const { appStart, featureHints } = useServices();
  const page = useNotifier(appStart, (start) => start.page);
  useEffect(() => {
    if (appStart.page.kind === 'opening') void appStart.decide();
  }, [appStart]);
  useEffect(() => void DecidedPage.preload(), []);
  // Feature hints wait during sign-in and set-up: they would cover what those pages
  // ask, and be over too soon.
  const hasHints = page.kind === 'mainShell' || page.kind === 'offline';
  useEffect(() => (hasHints ? undefined : featureHints.hold()), [hasHints, featureHints]);
  const isSplash = page.kind === 'opening' || page.kind === 'splash' || page.kind === 'coldStart';
  return (
    <div className={styles.ground}>
      <AnimatePresence initial={false}>
        <motion.div
          // All splashes share a key, so the logo stays in place between them.
          key={isSplash ? 'splash' : page.kind}
          className={styles.page}
          // The pages do not cross-fade, because many of them have a logo, each in a different place.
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

/** A page that is fading out ignores keys and leaves the focus to the next one. */
function UntilItLeaves({ children }: { children: ReactNode }) {
  return (
    <div style={{ display: 'contents' }} inert={!useIsPresent()}>
      {children}
    </div>
  );
}

/** Loaded lazily, because the shells behind it would delay the first paint and the channel list. */
const DecidedPage = lazyPage(async () => (await import('./decided_page.tsx')).DecidedPage);

function ShownPage({ page }: { page: AppPage }): ReactNode {
  const { coldStartProgress } = useServices();
  switch (page.kind) {
    case 'opening':
      return <Splash isBare />;
    case 'splash':
      return <Splash />;
    case 'coldStart':
      return <Splash progress={coldStartProgress} />;
    default:
      return <DecidedPage page={page} />;
  }
}
