import { useCallback, useEffect, useEffectEvent, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showToast } from '#kit/overlays/toasts.ts';
import { NoticePage } from '#kit/pages/notice_page.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import type { NetworkLink } from '#platform/contract.ts';
import { useDownloads } from '../download_services.ts';
import { openDownloadsScreen } from '../pages.ts';
import styles from './offline_page.module.css';

/** Covers everything that needs a network. `onBackOnline` is called once, when there is one again. */
export function OfflinePage({ onBackOnline }: { onBackOnline: () => void }) {
  const { t } = useTranslation();
  const { downloads, platform } = useDownloads();
  const { device } = platform;
  const hasDownloads = useNotifier(downloads, (d) => d.hasCompletedDownloads);
  const screen = useScreen();
  const { isCurrent } = useRoute();
  const hasLeft = useRef(false);
  const leaveWith = useEffectEvent((links: readonly NetworkLink[]) => {
    if (links.length === 0) return false;
    if (isCurrent && !hasLeft.current) {
      hasLeft.current = true;
      onBackOnline();
    }
    return true;
  });
  const check = useCallback(async () => leaveWith(await device.networkLinks()), [device]);
  useEffect(() => device.onNetworkChange((links) => void leaveWith(links)), [device]);
  useEffect(() => {
    // The connection may have come back while something lay above.
    if (isCurrent) void check();
  }, [isCurrent, check]);

  const checkAgain = async () => {
    if (!(await check())) showToast(screen, t('offline.stillOffline'), { durationMs: 2000 });
  };
  return (
    <div className={styles.page}>
      <NoticePage
        glyph="offline"
        title={t('offline.fullScreenTitle')}
        text={t(hasDownloads ? 'offline.emptyStateBodyWithDownloads' : 'offline.emptyStateBody')}
        actions={[
          ...(hasDownloads
            ? [{ label: t('offline.viewMyDownloads'), onPress: () => openDownloadsScreen(screen) }]
            : []),
          { label: t('offline.retry'), onPress: () => void checkAgain() },
        ]}
      />
    </div>
  );
}
