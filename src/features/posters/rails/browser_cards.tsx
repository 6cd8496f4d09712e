import type { ReactNode } from 'react';
import { type CatalogueTitle, catalogueRatingScale, normalisedRating } from '#features/catalogue';
import { DownloadedBadge } from '#features/downloads';
import { type BackendTitle, useShownTitle } from '#features/metadata';
import { qualityBadgeColour } from '#kit/controls/quality_tag.tsx';
import type { FocusNode } from '#kit/focus/focus_node.ts';
import { TvFocusCard } from '#kit/focus/tv_focus_card.tsx';
import { TitlePicture } from '#kit/images/title_picture.tsx';
import { useKit } from '#kit/kit_services.ts';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { lightHaptic } from '#kit/motion/haptics.ts';
import type { Film, Series } from '#provider/catalogue/records.ts';
import { withBreakableMark } from '#text/title_names.ts';
import { usePosters } from '../poster_services.ts';
import { primaryQualityLabel } from '../records/catalogue_records.ts';
import { BadgeBox, StarRating } from '../tiles/badges.tsx';
import { PressableCard } from '../tiles/pressable_card.tsx';
import { useShownEntry } from '../tiles/use_shown_entry.ts';
import styles from './browser_cards.module.css';

/** The room that a poster card needs below its picture, in design units. */
export const POSTER_CARD_TEXT_HEIGHT = 40;

export interface CardProps {
  /** The picture's size in pixels. */
  width: number;
  height: number;
  onTap: () => void;
  /** On a television, the node that the surrounding list or grid gives this item. */
  focusNode?: FocusNode | undefined;
  /** Drawn over the picture. */
  children?: ReactNode;
}

/** A pressable card for touch and mouse, and a focusable one on a television. */
export function CardSurface({
  label,
  shape,
  cornerRadius,
  width,
  height,
  onTap,
  focusNode,
  name,
  children,
}: CardProps & {
  label: string;
  shape: 'poster' | 'landscape';
  cornerRadius: number;
  /** Shown below the picture. */
  name?: string;
}) {
  const { isTvDevice } = useKit().device;
  const face = (
    <span className={styles.face} style={{ width, height, borderRadius: tvScaled(cornerRadius) }}>
      {children}
    </span>
  );
  const caption = name !== undefined && (
    <span className={styles.name} dir="auto">
      {withBreakableMark(name)}
    </span>
  );
  if (isTvDevice)
    return (
      <>
        <TvFocusCard
          label={label}
          shape={shape}
          cornerRadius={cornerRadius}
          onSelect={onTap}
          focusNode={focusNode}
        >
          {face}
        </TvFocusCard>
        {caption}
      </>
    );
  const tap = () => {
    lightHaptic();
    onTap();
  };
  return (
    <PressableCard label={label} onTap={tap} liftOnHover style={{ borderRadius: cornerRadius }}>
      {face}
      {caption}
    </PressableCard>
  );
}

function LandscapeCard({
  shown,
  rating,
  detail,
  children,
  ...card
}: CardProps & {
  shown: ReturnType<typeof useShownTitle>;
  rating: number | null;
  detail?: string | number | null;
}) {
  return (
    <CardSurface label={shown.label} shape="landscape" cornerRadius={14} {...card}>
      <TitlePicture title={shown} frame="wide" width={card.width} height={card.height} isNamed>
        <span className={styles.caption}>
          <strong dir="auto">{shown.name && withBreakableMark(shown.name)}</strong>
          <span className={styles.meta}>
            <StarRating rating={rating} />
            {!!detail && <small>{detail}</small>}
          </span>
        </span>
      </TitlePicture>
      {children}
    </CardSurface>
  );
}

/** The provider's rating out of 10, as on the title's page. */
function useRating(title: CatalogueTitle) {
  const { films, series } = usePosters();
  return normalisedRating(
    title.rating,
    catalogueRatingScale(title.kind === 'series' ? series.items : films.items),
  );
}

/** The best version's quality, shown only when there is a choice. */
const choiceOfQuality = (film: Film) => (film.versions.length > 1 ? primaryQualityLabel(film) : null);

export function FilmLandscapeCard({ film, children, ...card }: CardProps & { film: Film }) {
  const quality = choiceOfQuality(film);
  const versions = film.versions.filter(({ isBackup }) => !isBackup).length;
  return (
    <LandscapeCard shown={useShownEntry(film, { isWide: true })} rating={useRating(film)} {...card}>
      {quality && (
        <span className={`${styles.tag} ${styles.quality}`} style={{ color: qualityBadgeColour(quality) }}>
          <bdi dir="ltr">{versions < 3 ? quality : `${quality}+${versions - 1}`}</bdi>
        </span>
      )}
      {children}
    </LandscapeCard>
  );
}

export function SeriesLandscapeCard({ series, children, ...card }: CardProps & { series: Series }) {
  const genre = series.genre?.split(',')[0]?.trim();
  const runTime =
    series.episodeRunTime && series.episodeRunTime !== '0' ? `~${series.episodeRunTime}m` : null;
  return (
    <LandscapeCard
      shown={useShownEntry(series, { isWide: true })}
      rating={useRating(series)}
      detail={runTime}
      {...card}
    >
      {genre && <span className={styles.tag}>{genre}</span>}
      {children}
    </LandscapeCard>
  );
}

/** The landscape card of a favourite or a recommendation. */
export function PosterTileBody({ item, ...card }: CardProps & { item: BackendTitle }) {
  const isFilm = item.kind === 'movie';
  return (
    <LandscapeCard
      shown={useShownTitle(item, { isWide: true })}
      rating={item.rating}
      detail={item.year}
      {...card}
    >
      {isFilm && (
        <span className={styles.topEnd}>
          <DownloadedBadge film={{ kind: 'movie', name: '', tmdbId: item.tmdbId, ids: [] }} />
        </span>
      )}
    </LandscapeCard>
  );
}

function TitlePosterCard({
  title,
  quality,
  ...card
}: CardProps & { title: CatalogueTitle; quality?: string | null }) {
  const shown = useShownEntry(title);
  const rating = useRating(title);
  return (
    <div style={{ width: card.width }}>
      <CardSurface label={shown.label} name={shown.name ?? ''} shape="poster" cornerRadius={12} {...card}>
        <TitlePicture title={shown} frame="upright" width={card.width} height={card.height} />
        {quality && (
          <BadgeBox
            colour={qualityBadgeColour(quality)}
            fontSize={9}
            cornerRadius={4}
            padding={[5, 2]}
            className={styles.topStart}
            style={{ color: 'var(--ink-colour)' }}
          >
            {quality}
          </BadgeBox>
        )}
        {rating !== null && (
          <BadgeBox
            colour="#000000b3"
            fontSize={10}
            cornerRadius={4}
            padding={[5, 2]}
            className={styles.topEnd}
          >
            <StarRating rating={rating} />
          </BadgeBox>
        )}
      </CardSurface>
    </div>
  );
}

export const FilmPosterCard = ({ film, ...card }: CardProps & { film: Film }) => (
  <TitlePosterCard title={film} quality={choiceOfQuality(film)} {...card} />
);

export const SeriesPosterCard = ({ series, ...card }: CardProps & { series: Series }) => (
  <TitlePosterCard title={series} {...card} />
);
