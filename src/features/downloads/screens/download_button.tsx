import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toFailure } from '#core/services/failure.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { showErrorToast } from '#kit/overlays/toasts.ts';
import { useHold } from '#kit/pressable/hold.ts';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useOffer } from '#kit/use_offer.ts';
import { useDownloads } from '../download_services.ts';
import { ensureDownloadDisclaimer, openDownloadsScreen, showDownloadActionsSheet } from '../pages.ts';
import type { WantedDownload } from '../rules/wanted_download.ts';
import {
  type DownloadEntry,
  type DownloadRequest,
  fractionDone,
  isUnderWay,
} from '../services/download_entry.ts';
import styles from './download_button.module.css';
import { transferErrorText } from './transfer_error_texts.ts';

const ERROR_TEXTS = {
  blockedQuota: 'downloads.quotaReached',
  badAddress: 'downloads.noAddress',
  diskFull: 'downloads.errorDiskFull',
  unavailable: 'downloads.unavailable',
} as const;
const LABELS = {
  queued: 'downloads.waiting',
  paused: 'downloads.waitingForWifi',
  yielding: 'downloads.waiting',
  elsewhere: 'downloads.waiting',
  running: 'downloads.downloading',
  completed: 'downloads.downloaded',
  failed: 'common.retry',
} as const;

interface DownloadButtonProps {
  /** A film or episode of the active playlist. */
  wanted: WantedDownload;
  /** Resolves the stream address. It may return null or throw when there is none. */
  buildRequest: () => Promise<DownloadRequest | null>;
  /** Plays the finished download. */
  onPlay: () => void;
  variant: 'desktopPill' | 'iconLabel' | 'iconCircle';
}

/** Starts a download and then follows it. Renders nothing on a television and for links that soon expire. */
export function DownloadButton({ wanted, buildRequest, onPlay, variant }: DownloadButtonProps) {
  const { t } = useTranslation();
  const { downloads, platform, http, playlists } = useDownloads();
  const screen = useScreen();
  const { isCurrent } = useRoute();
  const canDownload = useOffer('downloads');
  const isOffered = useNotifier(downloads, (d) => d.isStarted) && canDownload;
  const entry = useNotifier(downloads, (d) => d.findDownloadEntry(wanted));
  const [isBusy, setIsBusy] = useState(false);

  const openSheet = (shown: DownloadEntry) => void showDownloadActionsSheet(screen, shown, onPlay);
  const hold = useHold(entry?.status === 'failed' ? () => openSheet(entry) : undefined);

  const start = async () => {
    const playlistId = playlists.activePlaylist?.id ?? '';
    const profileId = http.currentProfileId;
    if (!(await ensureDownloadDisclaimer(screen, platform.preferences, profileId))) return;
    const request = await buildRequest().catch((error) => void toFailure(error));
    // The download would land in another profile, or its address could be that of another playlist's title.
    if (http.currentProfileId !== profileId || (playlists.activePlaylist?.id ?? '') !== playlistId) return;
    if (!request) return showErrorToast(screen, t('downloads.noAddress'));
    const result = await downloads.enqueueDownload(request, playlistId);
    if ('error' in result) showErrorToast(screen, t(ERROR_TEXTS[result.error]));
  };
  const isLoading = entry !== undefined && isUnderWay(entry);
  const wasLoading = useRef(isLoading);
  const explainFailure = useEffectEvent(() => {
    if (isCurrent && entry?.status === 'failed') showErrorToast(screen, t(transferErrorText(entry.error)));
  });
  useEffect(() => {
    if (wasLoading.current && !isLoading) explainFailure();
    wasLoading.current = isLoading;
  }, [isLoading]);

  const press = () => {
    lightHaptic();
    if (entry?.status === 'completed') return openSheet(entry);
    if (entry?.status === 'failed') return void downloads.retryDownload(entry.id);
    if (entry) return openDownloadsScreen(screen);
    setIsBusy(true);
    void start().finally(() => setIsBusy(false));
  };

  if (!isOffered) return null;
  const label = t(entry ? LABELS[entry.status] : 'downloads.download');
  const fraction = entry?.status === 'running' ? fractionDone(entry) : null;
  return (
    <button
      type="button"
      className={`${styles.button} ${styles[variant]}`}
      data-status={entry?.status}
      aria-label={label}
      disabled={isBusy && !entry}
      onClick={press}
      {...hold}
    >
      <span className={styles.icon}>
        {isBusy && !entry ? <Spinner size={20} /> : <StatusIcon entry={entry} />}
      </span>
      {variant !== 'iconCircle' && (
        <span className={styles.label}>{fraction === null ? label : `${Math.floor(fraction * 100)}%`}</span>
      )}
    </button>
  );
}

function StatusIcon({ entry }: { entry: DownloadEntry | undefined }) {
  if (!entry) return <AppIcon glyph="downloads" size={22} />;
  if (entry.status === 'completed') return <AppIcon glyph="checkCircle" size={22} />;
  if (entry.status === 'failed') return <AppIcon glyph="error" size={22} />;
  const fraction = fractionDone(entry);
  if (entry.status === 'running' && fraction === null) return <Spinner size={22} />;
  return (
    <>
      <svg className={styles.ring} viewBox="0 0 26 26" aria-hidden>
        <circle cx={13} cy={13} r={11.5} opacity={0.25} />
        <circle cx={13} cy={13} r={11.5} pathLength={1} strokeDasharray={`${fraction ?? 0} 1`} />
      </svg>
      <AppIcon glyph={entry.status === 'running' ? 'downloads' : 'pending'} size={14} />
    </>
  );
}
