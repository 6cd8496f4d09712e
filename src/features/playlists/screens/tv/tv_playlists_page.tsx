import { useTranslation } from 'react-i18next';
import { TvKeyHintBar } from '../../../../ui/kit/focus/tv_key_hints.tsx';
import styles from './tv_playlists_section.module.css';
import { TvPlaylistsSection } from './tv_playlists_section.tsx';

/** The section on a page of its own. */
export function TvPlaylistsPage() {
  const { t } = useTranslation();
  return (
    <div className={styles.page}>
      <main>
        <TvPlaylistsSection />
      </main>
      <footer>
        <TvKeyHintBar
          hints={[
            { keyLabel: 'OK', actionText: t('tvV2.settings.hint.usePlaylist') },
            { keyLabel: t('tvV2.settings.key.okLong'), actionText: t('tvV2.settings.hint.manage') },
          ]}
        />
      </footer>
    </div>
  );
}
