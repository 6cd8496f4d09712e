import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useDownloads } from '../download_services.ts';
import styles from './downloaded_badge.module.css';

/** A green check while this film of the active playlist is downloaded. Televisions have no downloads. */
export function DownloadedBadge({
  streamId,
  size = 20,
}: {
  streamId: number | null | undefined;
  size?: number;
}) {
  const { downloads } = useDownloads();
  const isCompleted = useNotifier(downloads, (d) => !!streamId && d.isDownloadCompleted(streamId, 'movie'));
  return isCompleted ? <DownloadedMark size={size} /> : null;
}

function DownloadedMark({ size }: { size: number }) {
  const { t } = useTranslation();
  return (
    <span
      className={styles.mark}
      style={{ width: size, height: size }}
      role="img"
      aria-label={t('downloads.downloaded')}
    >
      <AppIcon glyph="check" size={size * 0.62} />
    </span>
  );
}
