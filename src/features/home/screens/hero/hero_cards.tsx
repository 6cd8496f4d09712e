import { useTranslation } from 'react-i18next';
import { NetworkImage } from '#kit/images/network_image.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './hero.module.css';
import { HeroLogoOrTitle, HeroMetaLine, HeroTagline } from './hero_parts.tsx';
import { heroGenres, heroHeading, inOriginalSize } from './hero_rules.ts';
import type { HeroTitle } from './use_hero_title.ts';

export function PhoneHeroCard({ hero }: { hero: HeroTitle }) {
  const { t } = useTranslation();
  const { isCompactWidth } = useLayoutMetrics();
  const { item, isPlayable, myList } = hero;
  const size = isCompactWidth ? 1 : 1.3;
  return (
    <article className={styles.phone}>
      <div className={styles.ambience}>
        <NetworkImage address={hero.backdropUrl} />
      </div>
      <p className={styles.heading}>{heroHeading(t, item)}</p>
      <div className={styles.top}>
        <div className={styles.facts}>
          <ul className={styles.genres}>
            {heroGenres(t, item, 2).map((genre) => (
              <li key={genre}>{genre}</li>
            ))}
          </ul>
          <HeroLogoOrTitle
            hero={hero}
            width={isCompactWidth ? 180 : 340}
            height={isCompactWidth ? 64 : 110}
          />
          <HeroMetaLine item={item} />
          <HeroTagline hero={hero} />
        </div>
        <div className={styles.poster}>
          <NetworkImage
            address={hero.posterUrl}
            width={164 * size}
            height={246 * size}
            alignment="top"
            loading={null}
            fallback={
              <span className={styles.noImage}>
                <AppIcon glyph="filmPlaceholder" size={32} />
                {t('explorer.noImage')}
              </span>
            }
          />
          {isPlayable && (
            <i role="img" aria-label={t('explorer.heroInPlaylist')}>
              <AppIcon glyph="play" size={18} />
            </i>
          )}
        </div>
      </div>
      <div className={styles.panel}>
        <p className={styles.description} dir="auto">
          {item.overview}
        </p>
        <div className={styles.buttons}>
          <MainButton hero={hero} />
          {myList ? (
            <SquareButton
              glyph={myList.isAdded ? 'watchLaterOn' : 'watchLaterOff'}
              label={t('common.myList')}
              isPressed={myList.isAdded}
              onTap={myList.toggle}
            />
          ) : isPlayable ? (
            <SquareButton glyph="trailer" label={t('common.trailer')} onTap={hero.onTrailer} />
          ) : (
            <SquareButton glyph="information" label={t('explorer.viewDetails')} onTap={hero.onDetails} />
          )}
        </div>
      </div>
    </article>
  );
}

export function WideHeroCard({ hero }: { hero: HeroTitle }) {
  const { t } = useTranslation();
  const { item, isPlayable, isMissing, backdropUrl } = hero;
  const titleHeight = Math.min(150, Math.max(60, useWindowSize().height - 300));
  return (
    <article className={styles.wide}>
      <div className={styles.backdrop}>
        <NetworkImage address={backdropUrl && inOriginalSize(backdropUrl)} alignment="50% 20%" />
      </div>
      <div className={styles.text}>
        <p className={styles.label}>
          {heroHeading(t, item)}
          {(isPlayable || isMissing) && (
            <span data-playable={isPlayable || undefined}>
              {t(isPlayable ? 'explorer.heroInPlaylist' : 'explorer.heroNotInPlaylist')}
            </span>
          )}
        </p>
        <HeroLogoOrTitle hero={hero} width={460} height={titleHeight} />
        <HeroTagline hero={hero} />
        <HeroMetaLine item={item} withGenres />
        <div className={styles.buttons}>
          <MainButton hero={hero} />
          {isPlayable && (
            <button type="button" className={styles.button} onClick={hero.onTrailer}>
              <AppIcon glyph="trailer" size={22} />
              {t('common.trailer')}
            </button>
          )}
          <SquareButton glyph="information" label={t('explorer.viewDetails')} onTap={hero.onDetails} />
        </div>
      </div>
    </article>
  );
}

function MainButton({ hero: { isPlayable, onPlay, onTrailer } }: { hero: HeroTitle }) {
  const { t } = useTranslation();
  return (
    <button
      type="button"
      className={styles.button}
      data-kind="main"
      onClick={isPlayable ? onPlay : onTrailer}
    >
      <AppIcon glyph="play" size={26} />
      {t(isPlayable ? 'common.watch' : 'common.trailer')}
    </button>
  );
}

interface SquareButtonProps {
  glyph: Glyph;
  label: string;
  onTap: () => void;
  isPressed?: boolean;
}

const SquareButton = ({ glyph, label, onTap, isPressed }: SquareButtonProps) => (
  <button
    type="button"
    className={styles.button}
    data-kind="square"
    aria-label={label}
    aria-pressed={isPressed}
    onClick={onTap}
  >
    <AppIcon glyph={glyph} size={23} />
  </button>
);
