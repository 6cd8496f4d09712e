import { type CSSProperties, useEffect, useEffectEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { TitleLook } from '#core/titles.ts';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import type { EpisodeItem } from '#provider/catalogue/series_detail.ts';
import styles from './prompts.module.css';

const COUNTDOWN_MS = 20_000;
const TICK_MS = 250;

interface NextEpisodeOverlayProps {
  nextEpisode: EpisodeItem;
  /** Stands in for an episode's still. */
  series: TitleLook;
  /** While the card is hidden its countdown stands still. */
  isVisible: boolean;
  onNext: () => void;
  onCancel: () => void;
}

/** Counts down to the next episode. The caller removes it when either callback is called. */
export function NextEpisodeOverlay(props: NextEpisodeOverlayProps) {
  const { nextEpisode, series, isVisible, onNext, onCancel } = props;
  const { t } = useTranslation();
  const remainingMs = useCountdown(isVisible, onNext);
  useEffect(() => void lightHaptic(), []);
  if (!isVisible) return null;
  const { season, episodeNum, title, movieImage } = nextEpisode;
  return (
    <section
      className={styles.card}
      style={{ '--left': remainingMs / COUNTDOWN_MS } as CSSProperties}
      aria-label={t('contentMessages.nextEpisodeUpper')}
    >
      <div className={styles.still}>
        <div className={styles.art}>
          <NetworkImage
            address={movieImage}
            fallback={<TitlePicture title={series} frame="wide" isNamed />}
          />
        </div>
        <em>{t('contentMessages.nextEpisodeUpper')}</em>
        <b role="timer">{Math.ceil(remainingMs / 1000)}</b>
        <div className={styles.name}>
          <bdi>{`S${season} E${episodeNum}`}</bdi>
          <p dir="auto">{title || t('contentMessages.episodeNumber', { num: episodeNum })}</p>
        </div>
      </div>
      <i className={styles.bar} />
      <div className={styles.buttons}>
        <ActionButton
          label={t('playerControls.cancel')}
          onPress={() => {
            lightHaptic();
            onCancel();
          }}
        />
        <ActionButton
          label={t('playerControls.nextEpisode')}
          icon="play"
          variant="primary"
          autofocus
          onPress={() => {
            mediumHaptic();
            onNext();
          }}
        />
      </div>
    </section>
  );
}

/** Follows the clock rather than the number of ticks, so that late timers do not stretch it. */
function useCountdown(isRunning: boolean, onEnd: () => void) {
  const [remainingMs, setRemainingMs] = useState(COUNTDOWN_MS);
  const start = useEffectEvent(() => {
    if (remainingMs === 0) return;
    const endsAt = performance.now() + remainingMs;
    const timer = setInterval(() => {
      const left = Math.max(0, endsAt - performance.now());
      setRemainingMs(left);
      if (left > 0) return;
      clearInterval(timer);
      onEnd();
    }, TICK_MS);
    return () => clearInterval(timer);
  });
  useEffect(() => (isRunning ? start() : undefined), [isRunning]);
  return remainingMs;
}
