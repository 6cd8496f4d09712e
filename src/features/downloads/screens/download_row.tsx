import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { DAY_MS } from '#core/days.ts';
import { ProgressBar } from '#kit/controls/progress_bar.tsx';
import { PressableSurface } from '#kit/pressable/pressable_surface.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useDownloads } from '../download_services.ts';
import { showDownloadActionsSheet } from '../pages.ts';
import { playDownload } from '../play_download.ts';
import { type DownloadEntry, fractionDone, isUnderWay } from '../services/download_entry.ts';
import { DownloadThumbnail } from './download_thumbnail.tsx';
import styles from './downloads.module.css';
import { transferErrorText } from './transfer_error_texts.ts';
import { useDownloadSpeed } from './use_download_speed.ts';
import { useShownDownload } from './use_shown_download.ts';

const WAITING_TEXTS = {
  queued: 'downloads.waiting',
  paused: 'downloads.waitingForWifi',
  yielding: 'downloads.waitingForPlayer',
  elsewhere: 'downloads.waitingForOthers',
} as const;

/** A tap opens the actions sheet. */
export const DownloadRow = memo(function DownloadRow({ entry }: { entry: DownloadEntry }) {
  const { t } = useTranslation();
  const services = useDownloads();
  const screen = useScreen();
  const open = () => void showDownloadActionsSheet(screen, entry, () => playDownload(services, t, entry.id));
  return (
    <PressableSurface onTap={open} cornerRadius={14}>
      {() => (
        <div className={styles.row}>
          <DownloadSummary entry={entry} />
          <AppIcon glyph="moreMenu" size={20} colour="var(--muted-text-colour)" />
        </div>
      )}
    </PressableSurface>
  );
});

export function DownloadSummary({ entry }: { entry: DownloadEntry }) {
  const { name, posterUrl } = useShownDownload(entry);
  return (
    <div className={styles.summary}>
      <DownloadThumbnail entry={entry} posterUrl={posterUrl} />
      <div className={styles.facts}>
        <h3 dir="auto">{name}</h3>
        {entry.qualityLabel && <span className={styles.quality}>{entry.qualityLabel}</span>}
        {isUnderWay(entry) ? <TransferState entry={entry} name={name} /> : <Outcome entry={entry} />}
      </div>
    </div>
  );
}

function TransferState({ entry, name }: { entry: DownloadEntry; name: string }) {
  const { t } = useTranslation();
  const { formatSize, formatSpeed } = useFormats();
  const speed = useDownloadSpeed(entry);
  const { status, receivedBytes, totalBytes } = entry;
  const sizes = [receivedBytes, ...(totalBytes ? [totalBytes] : [])].map(formatSize).join(' / ');
  return (
    <>
      <ProgressBar
        value={fractionDone(entry) ?? 0}
        label={name}
        colour={status === 'running' ? 'var(--accent-colour)' : 'var(--muted-text-colour)'}
      />
      <p className={styles.figures}>
        <span>{sizes}</span>
        {status === 'running' && speed !== null && <span>{formatSpeed(speed)}</span>}
        {status in WAITING_TEXTS && <span>{t(WAITING_TEXTS[status as keyof typeof WAITING_TEXTS])}</span>}
      </p>
    </>
  );
}

function Outcome({ entry }: { entry: DownloadEntry }) {
  const { t } = useTranslation();
  const { formatSize } = useFormats();
  if (entry.status === 'failed') return <p className={styles.error}>{t(transferErrorText(entry.error))}</p>;
  const leftMs = (entry.expiresAt ?? 0) - Date.now();
  const days = Math.max(1, Math.round(leftMs / DAY_MS));
  return (
    <p>
      {formatSize(entry.totalBytes ?? 0)}
      {' · '}
      {leftMs > 0 ? t('downloads.expiresInDays', { days, count: days }) : t('downloads.expired')}
    </p>
  );
}
