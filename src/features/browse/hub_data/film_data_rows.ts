/*
 * Picks the hero titles and the ordered rows of a Films or Series hub from one survey of the
 * playlist. matchTrending has to run first, because its result is part of the input that the hero
 * and the top 10 row read. The row functions select and order entries, then leave duplicates,
 * length and the minimum to the helpers in hub_entries. A row that misses its minimum is null, and
 * the strings 'resume' and 'favourites' mark where knownHub later puts the viewer's own rows.
 */
import { type CatalogueTitle, type ListedTitle, ROW_LENGTH } from '#features/catalogue';
import type { PlatformKey } from '#text/platforms.ts';
import { parseTitleYear } from '#text/title_years.ts';
import type { CatalogueSurvey } from './catalogue_survey.ts';
import {
  type EntryRow,
  type EntryRowId,
  HERO_LENGTH,
  type HubEntry,
  type HubRow,
  type HubTitles,
} from './hub.ts';
import {
  countedRow,
  dedupeTake,
  entryDisplayTitle,
  makeRow,
  qualifyingEntries,
  type RatingBar,
  top10Row,
} from './hub_entries.ts';
import { platformsRow } from './shared_rows.ts';

/**
 * Both limits must be met: a film rated 7.4 by 200 votes fails here for its votes.
 */
const BEST_OF = { minRating: 7, minVotes: 300 };
const CLASSICS = { minRating: 7.2, minVotes: 500 };
const GEMS = { minRating: 7.5, minVotes: 150 };
/**
 * The order matters: platformRows sorts by the index, so 'apple' has place 0 and 'netflix' 6.
 */
const GEM_PLATFORMS = ['apple', 'max', 'disney', 'prime', 'canal', 'paramount', 'netflix'] as const;

export interface FilmDataInput {
  readonly titles: Pick<HubTitles, 'kind' | 'isComplete'>;
  readonly survey: CatalogueSurvey;
  /** Film data is still loading, so the survey lacks what it knows. */
  readonly isAwaited: boolean;
  /** Those of TMDB's trending list that the playlist has. */
  readonly trending: readonly HubEntry[];
  /** The films of the playlist that are in TMDB's top-rated list. */
  readonly topRated: readonly CatalogueTitle[];
}

/** The rows in their order. The viewer's own are between them. */
type Row = HubRow<never> | 'resume' | 'favourites' | null;

export function filmRows(input: FilmDataInput): Row[] {
  const { survey, topRated } = input;
  const lastYear = new Date().getFullYear() - 1;
  // Being added lately is not enough, the film must also date from last year or later. An unknown
  // year counts as 0 and drops out.
  const recent = survey.recent.map(survey.entryOf).filter(({ year }) => (year ?? 0) >= lastYear);
  const isClassic = (year: number | null) => year !== null && year < 2000;
  // Both sources can hold the same film. makeRow keeps the first, so the order here decides its
  // place.
  const classics = [
    ...qualifyingEntries(survey.popular, CLASSICS).filter(({ year }) => isClassic(year)),
    ...topRated.filter(({ rawName }) => isClassic(parseTitleYear(rawName))).map(survey.entryOf),
  ];
  return [
    'resume',
    trendingRow(input),
    awaitedPlatformsRow(input),
    'favourites',
    countedRow('recent', recent),
    countedRow('short', survey.short),
    platformRows('bestOf', survey, ['netflix'], BEST_OF)[0] ?? null,
    makeRow('classics', classics),
  ];
}

export function seriesRows(input: FilmDataInput): Row[] {
  const { survey } = input;
  // The flag goes on copies, because other rows use the survey's entries too. Only the shown
  // series are copied, so the full number is passed separately as `total`.
  const newEpisodes = survey.recent
    .slice(0, ROW_LENGTH)
    .map((series) => ({ ...survey.entryOf(series), isNewEpisode: true }));
  const korean = survey.popular.filter(({ catalogueItem }) => catalogueItem?.originalLanguage === 'ko');
  return [
    'resume',
    awaitedPlatformsRow(input),
    trendingRow(input),
    'favourites',
    makeRow('newEpisodes', newEpisodes, { total: survey.recent.length }),
    ...platformRows('gems', survey, GEM_PLATFORMS, GEMS).slice(0, 2),
    countedRow('korean', korean),
  ];
}

/**
 * Entries without a backdrop go before duplicates do. A trending entry that lacks one therefore
 * cannot keep out the popular entry of the same title that has one.
 */
export const heroEntries = ({ trending, survey }: FilmDataInput) =>
  dedupeTake(
    [...trending, ...survey.popular].filter(({ backdropUrl }) => backdropUrl),
    HERO_LENGTH,
  );

export function matchTrending(
  titles: HubTitles,
  trending: readonly ListedTitle[],
  { entryOf }: CatalogueSurvey,
) {
  const entries = trending.flatMap((listed): HubEntry[] => {
    const title = titles.tileFor(listed);
    if (!title || titles.isForAdults(title)) return [];
    const entry = entryOf(title);
    // The listing wins over the entry, but a missing poster or a rating of 0 falls back to it. The
    // backdrop has no such fallback.
    return [
      {
        ...entry,
        tmdbId: listed.tmdbId,
        title: entryDisplayTitle(title, listed.title),
        posterUrl: listed.posterUrl ?? entry.posterUrl,
        backdropUrl: listed.backdropUrl,
        rating: listed.rating || entry.rating,
      },
    ];
  });
  // Ranks are given last, so they have no gaps: if only the first, third and fourth listed titles
  // are found, they get 1, 2 and 3. Without the length, dedupeTake would cut at ROW_LENGTH.
  return dedupeTake(entries, entries.length).map((entry, at) => ({ ...entry, rank: at + 1 }));
}

/** Popular titles fill the row only when the trending ones are too few for it. */
const trendingRow = ({ trending, survey, isAwaited }: FilmDataInput): EntryRow | null =>
  top10Row('top10', trending) ??
  top10Row('top10', [...trending, ...survey.popular]) ??
  (isAwaited ? { id: 'top10', kind: 'top10', entries: [] } : null);

const awaitedPlatformsRow = ({ titles, survey, isAwaited }: FilmDataInput): HubRow<never> | null =>
  platformsRow(titles, survey.byPlatform) ??
  (isAwaited ? { id: 'platforms', kind: 'platforms', tiles: [] } : null);

/**
 * One row for each platform with enough well rated titles: the preferred platforms first, then the richest.
 */
function platformRows(
  id: EntryRowId,
  { listed }: CatalogueSurvey,
  preferred: readonly PlatformKey[],
  bar: RatingBar,
): EntryRow[] {
  // Platforms that are not preferred share the last place, so the number of qualifying titles
  // decides between them. With ['netflix'], netflix gets 0 and the others 1.
  const place = (platform: PlatformKey) =>
    preferred.includes(platform) ? preferred.indexOf(platform) : preferred.length;
  // A null from makeRow becomes an empty array, which flatMap drops. Callers that take the first
  // one or two rows thus get real ones.
  return [...listed]
    .map(([platform, entries]) => ({ platform, best: qualifyingEntries(entries, bar) }))
    .sort((a, b) => place(a.platform) - place(b.platform) || b.best.length - a.best.length)
    .flatMap(({ platform, best }) => makeRow(id, best, { platform }) ?? []);
}
