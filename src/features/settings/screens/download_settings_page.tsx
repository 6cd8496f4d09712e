import { useTranslation } from 'react-i18next';
import { openDownloadsScreen, StorageBar, useDownloads } from '#features/downloads';
import { OptionRow, SwitchRow } from '#kit/controls/choices.tsx';
import { RowGroup, RowPage } from '#kit/controls/rows.tsx';
import { useScreen } from '#kit/screen_context.ts';
import { useFormats } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';

export function DownloadSettingsPage() {
  const { t } = useTranslation();
  const { formatSize } = useFormats();
  const { downloads } = useDownloads();
  const screen = useScreen();
  const wifiOnly = useNotifier(downloads, (d) => d.wifiOnly);
  const usedBytes = useNotifier(downloads, (d) => d.usedDownloadBytes());
  return (
    <RowPage>
      <RowGroup note={<StorageBar />}>
        <SwitchRow
          icon="online"
          iconColour="var(--good-colour)"
          label={t('downloads.wifiOnlyTitle')}
          detail={t('downloads.wifiOnlySubtitle')}
          value={wifiOnly}
          onChange={(value) => void downloads.setWifiOnly(value)}
        />
        <OptionRow
          icon="downloads"
          iconColour="var(--accent-colour)"
          label={t('downloads.screenTitle')}
          value={formatSize(usedBytes)}
          chevron
          onPress={() => openDownloadsScreen(screen)}
        />
      </RowGroup>
    </RowPage>
  );
}
