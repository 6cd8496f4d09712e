import { useTranslation } from 'react-i18next';
import { PageFrame } from '#kit/pages/page_frame.tsx';
import { EmptyState } from '#kit/panels/panels.tsx';
import { TrackedScreen } from '#kit/tracked_screen.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useDownloads } from '../download_services.ts';
import type { DownloadEntry } from '../services/download_entry.ts';
import { DownloadRow } from './download_row.tsx';
import styles from './downloads.module.css';
import { StorageBar } from './storage_bar.tsx';

export function DownloadsScreen() {
  const { t } = useTranslation();
  const entries = useNotifier(useDownloads().downloads, (d) => d.downloadEntriesForUser());
  return (
    <TrackedScreen name="downloads">
      <PageFrame title={t('downloads.screenTitle')}>
        <div className={styles.screen}>
          <StorageBar />
          {entries.length === 0 && (
            <EmptyState glyph="downloads" title={t('downloads.emptyTitle')} text={t('downloads.emptyText')} />
          )}
          <Section
            title={t('downloads.inProgress')}
            entries={entries.filter(({ status }) => status !== 'completed')}
          />
          <Section
            title={t('downloads.done')}
            entries={entries.filter(({ status }) => status === 'completed')}
          />
        </div>
      </PageFrame>
    </TrackedScreen>
  );
}

function Section({ title, entries }: { title: string; entries: readonly DownloadEntry[] }) {
  if (entries.length === 0) return null;
  return (
    <section className={styles.section} aria-label={title}>
      <h2>{title}</h2>
      {entries.map((entry) => (
        <DownloadRow key={entry.id} entry={entry} />
      ))}
    </section>
  );
}
