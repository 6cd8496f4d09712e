import { useTranslation } from 'react-i18next';
import { OptionRow } from '#kit/controls/choices.tsx';
import { useRoute } from '#kit/navigation/route_context.ts';
import { SheetSurface } from '#kit/overlays/sheet_panel.tsx';
import { showAdaptiveSheet } from '#kit/overlays/show_adaptive_sheet.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useDownloads } from '../download_services.ts';
import type { DownloadEntry } from '../services/download_entry.ts';
import { DownloadSummary } from './download_row.tsx';
import styles from './downloads.module.css';
import { useShownDownload } from './use_shown_download.ts';

/** Offers to play, retry or delete a download. The sheet closes before `onPlay` is called. */
export async function showDownloadActionsSheet(
  screen: ScreenContext,
  entry: DownloadEntry,
  onPlay: () => unknown,
) {
  if ((await showAdaptiveSheet(screen, <DownloadActionsSheet opened={entry} />)) === 'play') onPlay();
}

function DownloadActionsSheet({ opened }: { opened: DownloadEntry }) {
  const { t } = useTranslation();
  const { downloads } = useDownloads();
  const { close } = useRoute();
  // A deleted entry stays on the sheet while that slides away.
  const entry = useNotifier(downloads, (d) => d.entry(opened.id)) ?? opened;
  const closeAfter = (action: () => Promise<void>) => () => {
    void action();
    close();
  };
  return (
    <SheetSurface label={useShownDownload(entry).name}>
      <div className={styles.sheet}>
        <DownloadSummary entry={entry} />
        <div className={styles.actions}>
          {entry.status === 'completed' && (
            <OptionRow icon="play" label={t('downloads.playOffline')} onPress={() => close('play')} />
          )}
          {(entry.status === 'failed' || entry.status === 'elsewhere') && (
            <OptionRow
              icon="retry"
              label={t('common.retry')}
              onPress={closeAfter(() => downloads.retryDownload(entry.id))}
            />
          )}
          <OptionRow
            icon="delete"
            iconColour="var(--error-colour)"
            label={t('downloads.delete')}
            onPress={closeAfter(() => downloads.removeDownloadEntry(entry.id))}
          />
        </div>
      </div>
    </SheetSurface>
  );
}
