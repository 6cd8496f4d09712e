import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { subscriptionOf } from '#features/playlists';
import { useAskAgain } from '#kit/navigation/use_is_in_front.ts';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';
import styles from './banner.module.css';
import { Banner } from './banner.tsx';

const EXPIRED_MS = 12_000;
const ERROR_MS = 6000;

/** Briefly shows problems with the playlist. The banners never take the focus. */
export function TvShellBanners() {
  const { t } = useTranslation();
  const { playlists } = useServices();
  const expired = useNotifier(playlists, ({ activePlaylist }) =>
    activePlaylist && subscriptionOf(activePlaylist) === 'ended' ? activePlaylist.name : null,
  );
  const error = useNotifier(playlists, (p) => p.error);
  // No other part of this layout follows the check of a new playlist.
  useAskAgain(playlists.checks);
  // The expiry is announced only once.
  const [isExpiryTold, setIsExpiryTold] = useState(false);
  const isExpired = expired !== null && !isExpiryTold;
  useEffect(() => {
    if (!isExpired) return;
    const timer = setTimeout(() => setIsExpiryTold(true), EXPIRED_MS);
    return () => clearTimeout(timer);
  }, [isExpired]);
  return (
    <div className={styles.banners}>
      {isExpired && (
        <Banner
          glyph="warning"
          colour="var(--amber-colour)"
          title={t('tvShell.playlistExpired', { name: expired })}
          text={t('tvShell.playlistExpiredHint')}
        />
      )}
      {error && <PlaylistError key={error} text={error} />}
    </div>
  );
}

function PlaylistError({ text }: { text: string }) {
  const { t } = useTranslation();
  const [isOver, setIsOver] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsOver(true), ERROR_MS);
    return () => clearTimeout(timer);
  }, []);
  return isOver ? null : (
    <Banner glyph="warning" colour="#ff5d5d" title={t('tvShell.switchFailed')} text={text} />
  );
}
