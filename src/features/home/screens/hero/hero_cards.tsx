import { useTranslation } from 'react-i18next';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useLayoutMetrics } from '#kit/layout/layout_metrics.ts';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import styles from './hero.module.css';
import { HeroBackdrop, HeroLogoOrTitle, HeroMetaLine, HeroTagline } from './hero_parts.tsx';
import { heroGenres, heroHeading } from './hero_rules.ts';
import type { HeroTitle } from './use_hero_title.ts';

/** Of three lines and the gap below them. */
const DESCRIPTION_HEIGHT = 3 * 13.5 * 1.45 + 12;
const POSTER = { width: 164, height: 246 };
/** What stands above and below the poster, down to the navigation bar that floats over the page. */
const HEIGHT_AROUND_POSTER = { phone: 405, tablet: 350 };
const SMALLEST_POSTER = 0.6;

/**
 * With `isDescribed`, other titles have a description. The poster of one without is taller, so that
 * all cards are equally high.
 */
export function PhoneHeroCard({ hero, isDescribed }: { hero: HeroTitle; isDescribed: boolean }) {
  const { t } = useTranslation();
  const { isCompactWidth } = useLayoutMetrics();
  const { item, isPlayable, myList } = hero;
  const isBare = isCompactWidth && !hero.description;
  const around = HEIGHT_AROUND_POSTER[isCompactWidth ? 'phone' : 'tablet'];
  const room = (useWindowSize().height - around) / POSTER.height;
  const fullSize = isCompactWidth ? 1 : 1.3;
  const size =
    Math.min(fullSize, Math.max(SMALLEST_POSTER, room)) +
    (isBare && isDescribed ? DESCRIPTION_HEIGHT / POSTER.height : 0);
  return (
    <article className={styles.phone} data-bare={isBare || undefined}>
      <div className={styles.ambience}>
        <TitlePicture title={hero.look} frame="ground" />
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
          <TitlePicture
            title={hero.look}
            frame="upright"
            width={POSTER.width * size}
            height={POSTER.height * size}
            isNamed
          />
          {isPlayable && (
            <i role="img" aria-label={t('explorer.heroInPlaylist')}>
              <AppIcon glyph="play" size={18} />
            </i>
          )}
        </div>
      </div>
      <div className={styles.panel}>
        {isDescribed && !isBare && (
          <p className={styles.description} dir="auto">
            {hero.description}
          </p>
        )}
        <div className={styles.buttons}>
          <MainButton hero={hero} />
          {myList ? (
            <MyListButton {...myList} />
          ) : isPlayable && hero.onTrailer ? (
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
  const { item, isPlayable, isMissing, myList } = hero;
  const titleHeight = Math.min(150, Math.max(60, useWindowSize().height - 300));
  return (
    <article className={styles.wide}>
      <HeroBackdrop hero={hero} />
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
          {isPlayable && hero.onTrailer && (
            <button type="button" className={styles.button} onClick={hero.onTrailer}>
              <AppIcon glyph="trailer" size={22} />
              {t('common.trailer')}
            </button>
          )}
          {!hero.onTrailer && myList && <MyListButton {...myList} />}
          <SquareButton glyph="information" label={t('explorer.viewDetails')} onTap={hero.onDetails} />
        </div>
      </div>
    </article>
  );
}

function MainButton({ hero: { isPlayable, playLabel, onPlay, onTrailer } }: { hero: HeroTitle }) {
  const { t } = useTranslation();
  const opensTitle = isPlayable || !onTrailer;
  return (
    <button
      type="button"
      className={styles.button}
      data-kind="main"
      onClick={opensTitle ? onPlay : onTrailer}
    >
      <AppIcon glyph="play" size={26} />
      {opensTitle ? playLabel : t('common.trailer')}
    </button>
  );
}

function MyListButton({ isAdded, toggle }: NonNullable<HeroTitle['myList']>) {
  const { t } = useTranslation();
  return (
    <SquareButton
      glyph={isAdded ? 'watchLaterOn' : 'watchLaterOff'}
      label={t('playerControls.toWatch')}
      isPressed={isAdded}
      onTap={toggle}
    />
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
