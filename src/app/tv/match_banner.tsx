import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { MatchStartingBanner } from '#features/notifications';
import { useServices } from '../services.ts';
import styles from './banner.module.css';
import { Banner } from './banner.tsx';

const SHOWN_MS = 12_000;

/** Announces a match that is about to start, above every page and the player. */
export function MatchBanner() {
  const { t } = useTranslation();
  const { notifsRealtime } = useServices();
  const [match, setMatch] = useState<MatchStartingBanner | null>(null);
  useEffect(() => notifsRealtime.banners.listen(setMatch), [notifsRealtime]);
  useEffect(() => {
    if (!match) return;
    const timer = setTimeout(() => setMatch(null), SHOWN_MS);
    return () => clearTimeout(timer);
  }, [match]);
  if (!match) return null;
  const { teams, minutesUntil: min, channelName: channel } = match;
  return (
    <div className={styles.banners}>
      <Banner
        glyph="football"
        colour="#22c55e"
        title={
          min > 0 ? t('tvShell.matchStarting', { teams, min }) : t('tvShell.matchStartingNow', { teams })
        }
        text={channel && t('tvShell.matchOnChannel', { channel })}
      />
    </div>
  );
}
