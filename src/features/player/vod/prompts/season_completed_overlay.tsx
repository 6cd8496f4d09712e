import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { ActionButton } from '#kit/controls/action_button.tsx';
import { lightHaptic, mediumHaptic } from '#kit/motion/haptics.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { Season } from '../../page/player_launch.ts';
import styles from './season_completed_overlay.module.css';

interface SeasonCompletedOverlayProps {
  completedSeason: number;
  nextSeason: Season;
  onContinue: () => void;
  onExit: () => void;
}

export function SeasonCompletedOverlay({
  completedSeason,
  nextSeason,
  onContinue,
  onExit,
}: SeasonCompletedOverlayProps) {
  const { t } = useTranslation();
  const season = nextSeason.seasonNumber;
  useEffect(() => void lightHaptic(), []);
  return (
    <section className={styles.overlay}>
      <div className={styles.emblem}>
        <AppIcon glyph="check" size="50%" />
      </div>
      <div className={styles.text}>
        <h2>{t('playerControls.seasonCompleted', { season: completedSeason })}</h2>
        <p>{t('playerControls.continueWithSeason', { season })}</p>
        <span>{t('playerControls.episodeCount', { count: nextSeason.episodes.length })}</span>
      </div>
      <div className={styles.buttons}>
        <ActionButton
          label={t('playerControls.seasonLabel', { season })}
          icon="play"
          variant="primary"
          autofocus
          onPress={() => {
            mediumHaptic();
            onContinue();
          }}
        />
        <ActionButton
          label={t('common.exit')}
          variant="text"
          onPress={() => {
            lightHaptic();
            onExit();
          }}
        />
      </div>
    </section>
  );
}
