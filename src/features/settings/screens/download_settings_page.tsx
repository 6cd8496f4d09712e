import { useTranslation } from 'react-i18next';
import { formatStorageSize, openDownloadsScreen, StorageBar, useDownloads } from '#features/downloads';
import { SwitchMark } from '#kit/controls/choices.tsx';
import { lightHaptic } from '#kit/motion/haptics.ts';
import { useScreen } from '#kit/screen_context.ts';
import { isolate } from '#kit/theme/formats.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import styles from './download_settings_page.module.css';
import { MeActionTile, TileDivider } from './tiles.tsx';

export function DownloadSettingsPage() {
  const { t } = useTranslation();
  const { downloads } = useDownloads();
  const screen = useScreen();
  const wifiOnly = useNotifier(downloads, (d) => d.wifiOnly);
  const usedBytes = useNotifier(downloads, (d) => d.usedDownloadBytes());
  const toggle = () => {
    lightHaptic();
    void downloads.setWifiOnly(!wifiOnly);
  };
  return (
    <div>
      <button type="button" role="switch" aria-checked={wifiOnly} className={styles.toggle} onClick={toggle}>
        <MeActionTile
          icon="online"
          accent="var(--good-colour)"
          label={t('downloads.wifiOnlyTitle')}
          trailing={<SwitchMark on={wifiOnly} />}
        />
      </button>
      <p className={styles.detail}>{t('downloads.wifiOnlySubtitle')}</p>
      <TileDivider />
      <MeActionTile
        icon="downloads"
        accent="var(--accent-colour)"
        label={t('downloads.openDownloads')}
        value={isolate(formatStorageSize(usedBytes))}
        chevron
        onTap={() => openDownloadsScreen(screen)}
      />
      <div className={styles.detail}>
        <StorageBar />
      </div>
    </div>
  );
}
