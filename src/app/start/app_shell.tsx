import { AnimatePresence, motion, useIsPresent } from 'motion/react';
import { type ReactNode, useEffect } from 'react';
import { lazyPage } from '#kit/navigation/lazy_page.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';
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
  useEffect(() => void DecidedPage.preload(), []);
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

/** With all the screens behind it, which would hold up the first picture and the channels. */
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
