import { useTranslation } from 'react-i18next';
import { HeroPoster } from '#features/posters';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useWindowSize } from '#kit/layout/window_size.ts';
import { AppIcon, type Glyph } from '#kit/theme/app_icon.tsx';
import { useIsOfFilmData } from '../rails/use_row_form.ts';
import styles from './hero.module.css';
import { HeroBackdrop, HeroLogoOrTitle, HeroMetaLine, HeroTagline } from './hero_parts.tsx';
import { heroHeading } from './hero_rules.ts';
import type { HeroTitle } from './use_hero_title.ts';

/** One large poster on its own colours. The rest is on the title's page. */
export function PhoneHeroCard({ hero }: { hero: HeroTitle }) {
  const { t } = useTranslation();
  const { item, look, isPlayable, myList } = hero;
  return (
    <article className={styles.phone}>
      <div className={styles.ambience}>
        <TitlePicture title={look.posterUrl ? { ...look, backdropUrl: null } : look} frame="ground" />
      </div>
      <button type="button" aria-label={hero.name ?? item.title} onClick={hero.onDetails}>
        <HeroPoster look={look} name={hero.name} />
      </button>
      <HeroMetaLine item={item} heading={heroHeading(t, item)} />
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
    </article>
  );
}

export function WideHeroCard({ hero }: { hero: HeroTitle }) {
  const { t } = useTranslation();
  const { item, isPlayable, isMissing, myList } = hero;
  const { width, height } = useWindowSize();
  const isOfFilmData = useIsOfFilmData();
  const titleHeight = Math.min(150, Math.max(60, height - 300));
  return (
    <article className={styles.wide}>
      <HeroBackdrop hero={hero} />
      <div className={styles.text}>
        <p className={styles.label}>
          {heroHeading(t, item)}
          {isOfFilmData && (isPlayable || isMissing) && (
            <span data-playable={isPlayable || undefined}>
              {t(isPlayable ? 'explorer.heroInPlaylist' : 'explorer.heroNotInPlaylist')}
            </span>
          )}
        </p>
        <HeroLogoOrTitle hero={hero} width={Math.min(460, 0.45 * width)} height={titleHeight} />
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
