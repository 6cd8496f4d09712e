import { useTranslation } from 'react-i18next';
import { ProgressBar } from '#kit/controls/progress_bar.tsx';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useDownloads } from '../download_services.ts';
import { downloadQuotaBytes } from '../services/download_store.ts';
import styles from './downloads.module.css';

const NEARLY_FULL = 0.9;

/** How much of the quota the viewer's downloads take. */
export function StorageBar() {
  const { t } = useTranslation();
  const { formatSize } = useFormats();
  const used = useNotifier(useDownloads().downloads, (d) => d.usedDownloadBytes());
  const ratio = Math.min(1, used / downloadQuotaBytes);
  const line = t('downloads.storageLine', { used: formatSize(used), cap: formatSize(downloadQuotaBytes) });
  return (
    <div className={styles.storage}>
      <ProgressBar
        value={ratio}
        label={line}
        colour={ratio > NEARLY_FULL ? 'var(--live-colour)' : 'var(--accent-colour)'}
      />
      <p>{line}</p>
    </div>
  );
}
