import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toFailure } from '#core/services/failure.ts';
import { Spinner } from '#kit/motion/spinner.tsx';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { PlayerScreenState } from '../../page/player_screen_state.ts';
import styles from './live_panels.module.css';
import { readStreamProbe, type StreamHealth } from './read_stream_probe.ts';

const COLOURS = { up: '#43a047', slow: '#ffa726', down: '#e53935', unknown: '#757575' };

/** The backend's analysis of the channel's stream, requested when the panel opens. */
export function StreamHealthPanel({ page, streamId }: { page: PlayerScreenState; streamId: number }) {
  const { t } = useTranslation();
  const [health, setHealth] = useState<StreamHealth | null>(null);
  useEffect(() => {
    let isShown = true;
    setHealth(null);
    const load = async () => {
      const answer = await page.services.backendStreams.fetchStreamProbe(streamId).catch(toFailure);
      if (isShown) setHealth(readStreamProbe(answer));
    };
    void load();
    return () => {
      isShown = false;
    };
  }, [page, streamId]);
  if (!health)
    return <Spinner size={22} stroke={2} colour="var(--accent-colour)" label={t('common.loading')} />;
  if (!health.isAvailable)
    return (
      <p className={styles.nothing}>
        <AppIcon glyph="information" size={20} />
        {health.message ?? t('playerControls.analysisUnavailable')}
      </p>
    );
  const { status, responseMs, resolution, video, audio, bitrate } = health;
  return (
    <dl className={styles.health}>
      <div>
        <strong style={{ color: COLOURS[status] }}>{t(`playerControls.streamStatus.${status}`)}</strong>
        {responseMs !== null && <span dir="ltr">{responseMs} ms</span>}
        {resolution && <em>{resolution}</em>}
      </div>
      <Fact name={t('playerControls.video')} value={video} />
      <Fact name={t('playerControls.audio')} value={audio} />
      <Fact name={t('playerControls.bitrate')} value={bitrate} />
    </dl>
  );
}

const Fact = ({ name, value }: { name: string; value: string | null }) =>
  value && (
    <div>
      <dt>{name}</dt>
      <dd dir="ltr">{value}</dd>
    </div>
  );
