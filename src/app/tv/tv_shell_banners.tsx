import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { MatchStartingBanner } from '#features/notifications';
import { isPlaylistExpired } from '#features/playlists';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useNotifier } from '#kit/use_notifier.ts';
import { useServices } from '../services.ts';
import styles from './tv_shell.module.css';

const EXPIRED_MS = 12_000;
const ERROR_MS = 6000;
const MATCH_MS = 12_000;

/**
 * Briefly shows problems with the playlist, and matches that are about to start. The
 * banners never take the focus.
 */
export function TvShellBanners() {
  const { t } = useTranslation();
  const { playlists } = useServices();
  const expired = useNotifier(playlists, ({ activePlaylist }) =>
    activePlaylist && isPlaylistExpired(activePlaylist) ? activePlaylist.name : null,
  );
  const error = useNotifier(playlists, (p) => p.error);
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
      <MatchBanner />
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

function MatchBanner() {
  const { t } = useTranslation();
  const { notifsRealtime } = useServices();
  const [match, setMatch] = useState<MatchStartingBanner | null>(null);
  useEffect(() => notifsRealtime.banners.listen(setMatch), [notifsRealtime]);
  useEffect(() => {
    if (!match) return;
    const timer = setTimeout(() => setMatch(null), MATCH_MS);
    return () => clearTimeout(timer);
  }, [match]);
  if (!match) return null;
  const { teams, minutesUntil: min, channelName: channel } = match;
  return (
    <Banner
      glyph="football"
      colour="#22c55e"
      title={min > 0 ? t('tvShell.matchStarting', { teams, min }) : t('tvShell.matchStartingNow', { teams })}
      text={channel && t('tvShell.matchOnChannel', { channel })}
    />
  );
}

const Banner = ({
  glyph,
  colour,
  title,
  text,
}: {
  glyph: Glyph;
  colour: string;
  title: string;
  text: string | null;
}) => (
  <div className={styles.banner} role="status">
    <AppIcon glyph={glyph} size={tvScaled(28)} colour={colour} />
    <div>
      <strong>{title}</strong>
      {text && <p>{text}</p>}
    </div>
  </div>
);
