import { lookOf, type TitleKind, type TitleLook } from '#core/titles.ts';
import { type CatalogueTitle, type ListedTitle, ROW_LENGTH, type Titles } from '#features/catalogue';
import { isCompleted, spanMinutes } from '#features/library';
import type { PlatformKey } from '#text/platforms.ts';
import { parseTitleYear } from '#text/title_years.ts';
import { type CatalogueSurvey, platformOrder } from './catalogue_survey.ts';
import type { CatalogueHub, EntryRow, EntryRowId, HubEntry, HubProgress, HubRow } from './hub.ts';
import {
  countedRow,
  dedupeTake,
  entryDisplayTitle,
  makeRow,
  qualifyingEntries,
  type RatingBar,
  top10Row,
} from './hub_entries.ts';

const HERO_LENGTH = 5;
const FEWEST_ON_TILE = 8;
/** More than are seen, because some posters may not load. */
export const FAN_LENGTH = 6;
const BEST_OF = { minRating: 7, minVotes: 300 };
const CLASSICS = { minRating: 7.2, minVotes: 500 };
const GEMS = { minRating: 7.5, minVotes: 150 };
const GEM_PLATFORMS = ['apple', 'max', 'disney', 'prime', 'canal', 'paramount', 'netflix'] as const;

export interface HubInput<Progress> {
  readonly titles: Pick<Titles, 'match'>;
  readonly survey: CatalogueSurvey;
  /** Film data is still loading, so the survey lacks what it knows. */
  readonly isAwaitingFilmData: boolean;
  readonly genreNames: ReadonlyMap<number, string>;
  readonly trending: readonly ListedTitle[];
  /** The films of the playlist that are in TMDB's top-rated list. */
  readonly topRatedMatched: readonly CatalogueTitle[];
  /** Those that the playlist has. */
  readonly favourites: readonly CatalogueTitle[];
  readonly progress: readonly Progress[];
  readonly now: number;
}

export function buildFilmHub<Progress extends HubProgress>(input: HubInput<Progress>) {
  const { survey } = input;
  const trending = matchTrending(input);
  const lastYear = new Date(input.now).getFullYear() - 1;
  const recent = survey.recent.map(survey.entryOf).filter(({ year }) => (year ?? 0) >= lastYear);
  const isClassic = (year: number | null) => year !== null && year < 2000;
  const classics = [
    ...qualifyingEntries(survey.popular, CLASSICS).filter(({ year }) => isClassic(year)),
    ...input.topRatedMatched.filter(({ rawName }) => isClassic(parseTitleYear(rawName))).map(survey.entryOf),
  ];
  return hubOf('movie', input, trending, [
    resumeRow(input.progress),
    trendingRow(trending, input),
    platformsRow(input, 'movie'),
    favouritesRow(input),
    countedRow('recent', recent),
    countedRow('short', survey.short),
    platformRows('bestOf', survey, ['netflix'], BEST_OF)[0] ?? null,
    makeRow('classics', classics),
  ]);
}

export function buildSeriesHub<Progress extends HubProgress>(input: HubInput<Progress>) {
  const { survey } = input;
  const trending = matchTrending(input);
  const newEpisodes = survey.recent
    .slice(0, ROW_LENGTH)
    .map((item) => ({ ...survey.entryOf(item), isNewEpisode: true }));
  const korean = survey.popular.filter(({ catalogueItem }) => catalogueItem?.originalLanguage === 'ko');
  return hubOf('series', input, trending, [
    resumeRow(input.progress),
    platformsRow(input, 'series'),
    trendingRow(trending, input),
    favouritesRow(input),
    makeRow('newEpisodes', newEpisodes, { total: survey.recent.length }),
    ...platformRows('gems', survey, GEM_PLATFORMS, GEMS).slice(0, 2),
    countedRow('korean', korean),
  ]);
}

function hubOf<Progress>(
  kind: TitleKind,
  { survey, genreNames, isAwaitingFilmData }: HubInput<Progress>,
  trending: readonly HubEntry[],
  rows: readonly (HubRow<Progress> | null)[],
): CatalogueHub<Progress> {
  const withBackdrop = [...trending, ...survey.popular].filter(({ backdropUrl }) => backdropUrl);
  return {
    kind,
    hero: dedupeTake(withBackdrop, HERO_LENGTH),
    isAwaitingHero: isAwaitingFilmData && withBackdrop.length === 0,
    rows: rows.filter((row) => row !== null),
    byPlatform: survey.byPlatform,
    genreNames,
  };
}

function matchTrending({ trending, titles, survey }: HubInput<unknown>) {
  const entries = trending.flatMap((listed): HubEntry[] => {
    const item = titles.match(listed)?.entry;
    if (!item) return [];
    const entry = survey.entryOf(item);
    return [
      {
        ...entry,
        tmdbId: listed.tmdbId,
        title: entryDisplayTitle(item, listed.title),
        posterUrl: listed.posterUrl ?? entry.posterUrl,
        backdropUrl: listed.backdropUrl,
        rating: listed.rating || entry.rating,
      },
    ];
  });
  return dedupeTake(entries, entries.length).map((entry, at) => ({ ...entry, rank: at + 1 }));
}

/** Popular titles fill the row only when the trending ones are too few for it. */
const trendingRow = (
  trending: readonly HubEntry[],
  { survey, isAwaitingFilmData }: HubInput<unknown>,
): EntryRow | null =>
  top10Row('top10', trending) ??
  top10Row('top10', [...trending, ...survey.popular]) ??
  (isAwaitingFilmData ? { id: 'top10', kind: 'top10', entries: [] } : null);

export function resumeRow<Progress extends HubProgress>(
  entries: readonly Progress[],
): HubRow<Progress> | null {
  const resume = entries
    .filter((entry) => entry.durationMs > 0 && !isCompleted(entry))
    .slice(0, ROW_LENGTH)
    .map((progress) => ({
      progress,
      fraction: clamp(progress.positionMs / progress.durationMs, 0, 1),
      minutesLeft: Math.min(999, spanMinutes(progress)),
    }));
  return resume.length > 0 ? { id: 'resume', kind: 'resume', resume } : null;
}

const clamp = (value: number, least: number, most: number) => Math.min(Math.max(value, least), most);

export function platformsRow(
  { survey, isAwaitingFilmData }: HubInput<unknown>,
  kind: TitleKind,
): HubRow<never> | null {
  const tiles = platformOrder(kind).flatMap((platform) => {
    const entries = survey.byPlatform.get(platform) ?? [];
    if (entries.length < FEWEST_ON_TILE) return [];
    const titles: TitleLook[] = [];
    for (const entry of entries)
      if ((entry.posterUrl || entry.backdropUrl) && titles.push(lookOf(entry)) === FAN_LENGTH) break;
    return [{ platform, count: entries.length, titles }];
  });
  return tiles.length > 0 || isAwaitingFilmData ? { id: 'platforms', kind: 'platforms', tiles } : null;
}

export const favouritesRow = ({ favourites, survey }: HubInput<unknown>) =>
  makeRow('favorites', favourites.map(survey.entryOf), { fewest: 1 });

/**
 * One row for each platform with enough well rated titles: the preferred platforms first, then the richest.
 */
function platformRows(
  id: EntryRowId,
  { listed }: CatalogueSurvey,
  preferred: readonly PlatformKey[],
  bar: RatingBar,
): EntryRow[] {
  const place = (platform: PlatformKey) =>
    preferred.includes(platform) ? preferred.indexOf(platform) : preferred.length;
  return [...listed]
    .map(([platform, entries]) => ({ platform, best: qualifyingEntries(entries, bar) }))
    .sort((a, b) => place(a.platform) - place(b.platform) || b.best.length - a.best.length)
    .flatMap(({ platform, best }) => makeRow(id, best, { platform }) ?? []);
}
