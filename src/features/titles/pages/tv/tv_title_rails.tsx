import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { useCatalogMatcher } from '#features/catalogue';
import { type CastMember, type MediaItem, ResolvedArtwork } from '#features/metadata';
import { catalogDisplayTitle } from '#features/posters';
import { tvScaled } from '#kit/layout/tv_scale.ts';
import { TvTitledRail } from '#kit/tv_detail/tv_detail_frame.tsx';
import { TvLandscapeTile, TvPersonTile, TvPosterTile } from '#kit/tv_detail/tv_detail_tiles.tsx';
import type { VodMovie } from '#sources/catalogue/records.ts';
import { useTitles } from '../../titles_services.ts';
import styles from './tv_title_rails.module.css';

/** A `revealAt` for a rail on the first screen, so that the header stays in view. */
export const ON_FIRST_SCREEN = 0.68;

const PERSON_WIDTH = 116;
const SAGA_WIDTH = 164;
const SEPARATOR_WIDTH = 39;
const CAST_HEIGHT = 146;
const RAIL_FRAME_HEIGHT = 74;

/** The cast, followed by the other films of a saga. While it is loading it keeps its place free. */
export function TvCastRail({
  cast,
  most,
  saga,
  subtitle,
  isLoading = false,
  ...rail
}: {
  section: number;
  cast: readonly CastMember[] | null | undefined;
  most: number;
  saga?: { movies: readonly VodMovie[]; onOpen: (movie: VodMovie) => void };
  subtitle: string;
  isLoading?: boolean;
  revealAt?: number;
}) {
  const { t } = useTranslation();
  const { titleLinks } = useTitles();
  const people = (cast ?? []).filter(({ id, name }) => id && name.trim()).slice(0, most);
  const count = people.length + (saga?.movies.length ?? 0);
  if (count === 0)
    return isLoading ? <div style={{ height: tvScaled(CAST_HEIGHT + RAIL_FRAME_HEIGHT) }} /> : null;
  const hasSeparator = (index: number) => index > 0 && index === people.length;
  return (
    <TvTitledRail
      {...rail}
      title={t(people.length > 0 ? 'tvV2.detail.cast' : 'vod.moreLikeThis')}
      subtitle={people.length > 0 ? subtitle : undefined}
      count={count}
      tileWidth={PERSON_WIDTH}
      tileWidthOf={(index) =>
        index < people.length ? undefined : SAGA_WIDTH + (hasSeparator(index) ? SEPARATOR_WIDTH : 0)
      }
      rowHeight={CAST_HEIGHT}
      tileBuilder={(index, focusNode) => {
        const person = people[index];
        if (person) {
          const { id, name, character, profileUrl } = person;
          return (
            <TvPersonTile
              name={name}
              photoUrl={profileUrl}
              part={character}
              avatarSize={92}
              width={PERSON_WIDTH}
              focusNode={focusNode}
              onActivate={() =>
                void titleLinks.open('person', { tmdbId: id!, name, photoUrl: profileUrl ?? undefined })
              }
            />
          );
        }
        const movie = saga?.movies[index - people.length];
        return (
          movie && (
            <div className={hasSeparator(index) ? styles.separated : undefined}>
              <ResolvedArtwork kind="movie" tmdbId={movie.tmdbId} imageUrl={movie.backdropUrl || movie.logo}>
                {({ imageUrl }) => (
                  <TvLandscapeTile
                    imageUrl={imageUrl}
                    label={catalogDisplayTitle(movie)}
                    focusNode={focusNode}
                    onActivate={() => saga.onOpen(movie)}
                  />
                )}
              </ResolvedArtwork>
            </div>
          )
        );
      }}
    />
  );
}

/** Splits similar titles by whether the active playlist has them, and leaves out those with the given TMDB ids. */
export function useSimilarByAvailability(
  items: readonly MediaItem[] | null,
  shownIds: readonly (number | null | undefined)[],
) {
  const matcher = useCatalogMatcher();
  const { catalogMatcher } = useTitles();
  useEffect(() => {
    if (items?.length) void catalogMatcher.warmTitleIndex(items.map(({ title }) => title));
  }, [catalogMatcher, items]);
  const others = (items ?? []).filter(({ tmdbId }) => !tmdbId || !shownIds.includes(tmdbId));
  const available = others.filter(({ kind, tmdbId, title, year, isAvailableInPlaylist: knownAvailable }) =>
    matcher.isInActivePlaylist({ kind, tmdbId, title, year, knownAvailable }),
  );
  return { available, missing: others.filter((item) => !available.includes(item)) };
}

/** The titles that the playlist has come first. The others are dimmed. */
export function TvSimilarRail({
  available,
  missing,
  isCompact = false,
  onOpen,
  ...rail
}: {
  section: number;
  title: string;
  subtitle: string;
  available: readonly MediaItem[];
  missing: readonly MediaItem[];
  /** Smaller posters without captions. */
  isCompact?: boolean;
  revealAt?: number;
  onOpen: (item: MediaItem) => void;
}) {
  const { t } = useTranslation();
  const items = [...available, ...missing];
  if (items.length === 0) return null;
  const width = isCompact ? 104 : 132;
  return (
    <TvTitledRail
      {...rail}
      count={items.length}
      tileWidth={width}
      rowHeight={isCompact ? 160 : 270}
      tileBuilder={(index, focusNode) => {
        const item = items[index];
        const isMissing = index >= available.length;
        return (
          item && (
            <TvPosterTile
              imageUrl={item.imageUrl}
              title={item.title}
              width={width}
              height={width * 1.5}
              showTitle={!isCompact}
              subtitle={isMissing && !isCompact ? t('tvV2.detail.notInPlaylistShort') : null}
              dimmed={isMissing}
              focusNode={focusNode}
              onActivate={() => onOpen(item)}
            />
          )
        );
      }}
    />
  );
}
