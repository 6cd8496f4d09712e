/*
 * Puts the channel health feature on the navigation stack for one playlist and decides which of
 * its two views shows. The playlist id passed in is handed to the shared channelHealth service,
 * and nothing is drawn until that service reports the same id back. From then on the kind of its
 * scan state chooses between hub and results, and both views get the same runScan.
 */
import { AnimatePresence, motion } from 'motion/react';
import { useEffect, useLayoutEffect } from 'react';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useBackInterceptor } from '#kit/navigation/route_context.ts';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useChannelHealth } from '../channel_health_services.ts';
import { ChannelHealthView } from './channel_health_view.tsx';
import { ScanResultsView } from './scan_results_view.tsx';
import { useRunScan } from './use_run_scan.ts';
import styles from './views.module.css';

interface ChannelHealthScreenProps {
  playlistId: string;
  playlistName: string;
}

export const openChannelHealth = (screen: ScreenContext, playlist: ChannelHealthScreenProps) =>
  screen.navigator.push(<ChannelHealthScreen {...playlist} />, fadeInRoute);

/** Shows the hub, or the results while a scan runs and after it. */
function ChannelHealthScreen({ playlistId, playlistName }: ChannelHealthScreenProps) {
  const { channelHealth } = useChannelHealth();
  const { isWideLayout } = useLayoutMetrics();
  const isOpen = useNotifier(channelHealth, (health) => health.playlistId === playlistId);
  const scan = useNotifier(channelHealth, (health) => health.scan);
  const runScan = useRunScan();
  // Runs before the browser paints, and again if the service or the playlist changes.
  useLayoutEffect(() => void channelHealth.openChannelHealth(playlistId), [channelHealth, playlistId]);
  // A switch of playlist or profile that completes meanwhile empties the provider.
  useEffect(() => {
    // Reopens only when the provider holds no playlist at all; one that holds a different playlist
    // is left alone. The isOpen dependency makes this run again when the provider is emptied.
    if (!isOpen && channelHealth.playlistId === null) void channelHealth.openChannelHealth(playlistId);
  }, [channelHealth, playlistId, isOpen]);

  // A failed scan counts as no results, so the hub stays up and its categories section shows the
  // failure.
  const hasResults = scan.kind === 'scanning' || scan.kind === 'done';
  // Active only while results show: back then resets the scan view and is reported as handled, so
  // the screen itself stays open.
  useBackInterceptor(() => {
    channelHealth.resetScanView();
    return true;
  }, hasResults);
  // The changing key makes the two views cross-fade, while initial={false} lets the first one
  // appear without a fade.
  return (
    <div className={styles.page} data-tv-scale data-wide={isWideLayout || undefined}>
      {isOpen && (
        <AnimatePresence initial={false}>
          <motion.div
            key={hasResults ? 'results' : 'hub'}
            className={styles.layer}
            initial={{ opacity: 0 }}
            animate={{ opacity: 1 }}
            exit={{ opacity: 0 }}
            transition={{ duration: 0.3 }}
          >
            {hasResults ? (
              <ScanResultsView scan={scan} playlistName={playlistName} runScan={runScan} />
            ) : (
              <ChannelHealthView playlistName={playlistName} runScan={runScan} />
            )}
          </motion.div>
        </AnimatePresence>
      )}
    </div>
  );
}
