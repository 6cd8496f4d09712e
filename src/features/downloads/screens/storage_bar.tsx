import { useTranslation } from 'react-i18next';
import { isolate } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useDownloads } from '../download_services.ts';
import { downloadQuotaBytes, formatStorageSize } from '../services/storage_size.ts';
import styles from './downloads.module.css';

const NEARLY_FULL = 0.9;
const isolated = (bytes: number) => isolate(formatStorageSize(bytes));

/** How much of the quota the viewer's downloads take. */
export function StorageBar() {
  const { t } = useTranslation();
  const used = useNotifier(useDownloads().downloads, (d) => d.usedDownloadBytes());
  const ratio = Math.min(1, used / downloadQuotaBytes);
  const line = t('downloads.storageLine', { used: isolated(used), cap: isolated(downloadQuotaBytes) });
  return (
    <div className={styles.storage}>
      <progress
        className={styles.bar}
        value={ratio}
        data-full={ratio > NEARLY_FULL || undefined}
        aria-label={line}
      />
      <p>{line}</p>
    </div>
  );
}
