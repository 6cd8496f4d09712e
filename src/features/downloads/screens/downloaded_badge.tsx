import { useTranslation } from 'react-i18next';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useDownloads } from '../download_services.ts';
import type { WantedDownload } from '../rules/wanted_download.ts';
import styles from './downloaded_badge.module.css';

/** A green check while this film of the active playlist is downloaded. Televisions have no downloads. */
export function DownloadedBadge({ film, size = 20 }: { film: WantedDownload; size?: number }) {
  const { downloads } = useDownloads();
  const isCompleted = useNotifier(downloads, (d) => d.isDownloadCompleted(film));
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
