import { useTranslation } from 'react-i18next';
import { TvFocusable } from '#kit/focus/tv_focusable.tsx';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { AppIcon } from '#kit/theme/app_icon.tsx';
import type { TvTileProps } from '#kit/tv_detail/tv_detail_tiles.tsx';
import styles from './tv_search_cards.module.css';

/** Invites the viewer to the mood roulette. */
export function TvAskMoodCard({
  title,
  body,
  height,
  ...focusable
}: TvTileProps & { title: string; body: string; height: number }) {
  const { t } = useTranslation();
  return (
    <TvFocusable variant="card" {...focusable}>
      <div className={styles.mood} style={{ height: tvScaled(height + 6) }}>
        <span className={styles.moodIcon}>
          <AppIcon glyph="sparkle" size={tvScaled(30)} />
        </span>
        <div>
          <small className={styles.kicker}>{t('features.moodRoulette.title')}</small>
          <h3>{title}</h3>
          <p>{body}</p>
        </div>
      </div>
    </TvFocusable>
  );
}
