/*
 * Shows one playlist's header and monitoring blocks, and keeps them up to date while the screen is
 * in front. The monitor for the playlist owns the data: the screen refreshes its details on
 * arrival, opens it while visible and reads its state on each render. That state leads to an error
 * page, the blocks or a spinner, in this order of precedence. A forced refresh has its own flag,
 * because it runs while the current details stay on screen.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { describeFailure } from '#core/net/failure_messages.ts';
import { PLAYLIST_KINDS, subscriptionOf } from '#features/playlists';
import { IconButton } from '#kit/controls/icon_button.tsx';
import { PullToRefresh } from '#kit/lists/pull_to_refresh.tsx';
import { mediumHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { useIsInFront } from '#kit/navigation/use_is_in_front.ts';
import { showSuccessToast } from '#kit/overlays/toasts.ts';
import { EmptyState } from '#kit/panels/panels.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useMonitoring } from '../monitoring_services.ts';
import type { DetailedPlaylist } from '../records/detailed_playlist.ts';
import { MonitoringBlocks } from './blocks/monitoring_blocks.tsx';
import { Notice, Pill } from './cards.tsx';
import { expiryTimeLeftLabel } from './formats.ts';
import { BlockColumn, ScrollArea } from './page_layout.tsx';
import styles from './playlist_detail_screen.module.css';

/**
 * Indexed directly by the status of the details, with no fallback, so every status that a playlist
 * can have needs an entry. The tone also tints the header.
 */
const STATUSES = {
  online: { label: 'contentMessages.online', tone: '#06d6a0', glyph: 'checkCircle' },
  offline: { label: 'common.offline', tone: '#ef476f', glyph: 'error' },
  warning: { label: 'contentMessages.unstable', tone: '#ffb627', glyph: 'warning' },
  pending: { label: 'common.pending', tone: '#7b73ff', glyph: 'pending' },
  maintenance: { label: 'common.maintenance', tone: '#c45ad6', glyph: 'maintenance' },
  validating: { label: 'common.validating', tone: '#7b73ff', glyph: 'autoRefresh' },
} as const;

/** The state of any one playlist of the account. A notification about that playlist opens it. */
export function PlaylistDetailScreen({
  playlistId,
  playlistName,
}: {
  playlistId: string;
  playlistName: string;
}) {
  const { t, i18n } = useTranslation();
  const { playlistMonitors, device } = useMonitoring();
  const screen = useScreen();
  const { close } = useRoute();
  // The initialiser runs once, so the monitor belongs to the playlist that the screen was mounted
  // with. Showing another playlist takes a new mount.
  const [monitor] = useState(() => playlistMonitors.of(playlistId));
  const state = useNotifier(monitor.details, (details) => details.state);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const isInFront = useIsInFront();
  // The notification is newer than anything that was cached.
  useEffect(() => void monitor.details.refresh(), [monitor]);
  // What open returns becomes the cleanup of the effect. React runs it when the screen is no
  // longer in front, when it unmounts and before another monitor is opened.
  useEffect(() => (isInFront ? monitor.open() : undefined), [monitor, isInFront]);

  // Serves both the button and the pull gesture. The gesture gets the promise, which settles only
  // after the refresh has ended.
  const forceRefresh = async () => {
    // The button gives way to a spinner during a refresh, but the pull gesture stays available, so
    // a second start has to be stopped here.
    if (isRefreshing) return;
    mediumHaptic();
    setIsRefreshing(true);
    // The toast appears only if the monitor reports success. Otherwise the spinner just goes away.
    if (await monitor.forceRefresh()) showSuccessToast(screen, t('playlistDetail.dataRefreshed'));
    setIsRefreshing(false);
  };
  const details = state.kind === 'ready' ? state.value : null;
  // A failure is held back while the details are loading, so a retry swaps the error page for the
  // spinner or the blocks at once.
  const failure = 'failure' in state && !monitor.details.isLoading ? state.failure : null;
  // Null until the details are ready. The header is drawn before that, with the name passed to the
  // screen but without a pill or a tone.
  const status = details && STATUSES[details.status];
  return (
    <div className={styles.page}>
      <header className={styles.header} style={{ '--tone': status?.tone }}>
        <div className={styles.top}>
          {!device.isTvDevice && <IconButton glyph="back" label={t('common.back')} onPress={() => close()} />}
          <h1 dir="auto">{playlistName || details?.name}</h1>
          {status && <Pill glyph={status.glyph}>{t(status.label)}</Pill>}
          {isRefreshing ? (
            <span className={styles.spinner}>
              <Spinner size={20} label={t('common.loading')} />
            </span>
          ) : (
            <IconButton
              glyph="retry"
              label={t('libraryDetails.refresh')}
              onPress={() => void forceRefresh()}
            />
          )}
        </div>
        {details && <HeaderFacts details={details} />}
      </header>
      {failure ? (
        <EmptyState
          glyph="loadFailed"
          title={t('playlistDetail.loadingError')}
          text={describeFailure(i18n, failure)}
          actions={[{ label: t('playlistDetail.retry'), onPress: () => void monitor.reload() }]}
        />
      ) : details ? (
        <PullToRefresh onRefresh={forceRefresh}>
          <ScrollArea>
            <BlockColumn>
              <MonitoringBlocks monitor={monitor} details={details} />
            </BlockColumn>
          </ScrollArea>
        </PullToRefresh>
      ) : (
        <Notice icon={<Spinner size={32} />} text={t('playlistDetail.loadingData')} />
      )}
    </div>
  );
}

function HeaderFacts({ details }: { details: DetailedPlaylist }) {
  const { t, i18n } = useTranslation();
  const { type, serverInfo, expirationDate } = details;
  // Every state other than "runs" is shown as expired. It has an effect only if there is an
  // expiration date, because the pill is left out without one.
  const isExpired = subscriptionOf(details) !== 'runs';
  // The time left is worked out only for a subscription that still runs, and in one unit: 3 days
  // and 5 hours are 4620 minutes, shown as 3 days.
  return (
    <div className={styles.facts}>
      {type && <Pill tone="#9790ff">{PLAYLIST_KINDS[type].fullName}</Pill>}
      {expirationDate && (
        <Pill tone={isExpired ? '#ef476f' : '#ffb627'} glyph="expected">
          {isExpired
            ? t('playlistDetail.subscriptionExpired')
            : t('playlistDetail.expiresIn', { time: expiryTimeLeftLabel(t, i18n.language, expirationDate) })}
        </Pill>
      )}
      {serverInfo?.location && (
        <p>
          <AppIcon glyph="venue" size={14} />
          {t('playlistDetail.server', { location: serverInfo.location })}
        </p>
      )}
    </div>
  );
}
