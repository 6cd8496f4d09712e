import { KeptValue } from '#core/kept_value.ts';
import type { TitleKind } from '#core/titles.ts';
import type { CatalogueTitle } from '#features/catalogue';
import type { ArtworkUrls } from '#features/metadata';
import type { PlatformCatalogue, PlatformCatalogueItem } from '#provider/catalogue/platform_catalogue.ts';
import type { CataloguePlatforms } from './catalogue_platforms.ts';
import { type CatalogueSurvey, surveyCatalogue } from './catalogue_survey.ts';
import { type FilmDataInput, filmRows, heroEntries, matchTrending, seriesRows } from './film_data_rows.ts';
import {
  type CatalogueHub,
  HERO_LENGTH,
  type HubEntry,
  type HubMaker,
  type HubTitles,
  type MakeHub,
} from './hub.ts';
import { oneOfEach } from './hub_entries.ts';
import type { OwnListHub } from './own_list_hub.ts';
import { PlatformNames } from './platform_names.ts';
import { favouritesRow, resumeRow } from './shared_rows.ts';

const MOST_IDENTIFIED = 1000;
/** With fewer rows of titles, film data says too little of the list, which then speaks for itself. */
const FEWEST_ROWS = 3;
const NO_GENRES: ReadonlyMap<number, string> = new Map();

export interface FilmDataHubParts {
  readonly titles: HubTitles;
  readonly rows: { readonly allTopRated: readonly CatalogueTitle[] };
  /** In the interface language unless another one is given. */
  platforms(kind: TitleKind, language?: string): CataloguePlatforms;
  readonly artworkUrls: Pick<ArtworkUrls, 'tmdb'>;
  /** Receives what the platform catalogue says in the viewer's language. */
  learnTitles(kind: TitleKind, items: readonly PlatformCatalogueItem[]): void;
  /** Receives the titles that were found in a playlist which names no TMDB ids. */
  identifyTitles(entries: readonly HubEntry[]): void;
  /** Completes a hub for which film data knows too few titles. */
  readonly ownList: OwnListHub;
  /** Called when more film data is there. */
  readonly onChange: () => void;
}

/** Makes the hub of a list that film data describes: what is popular, and on which platforms. */
export class FilmDataHub implements HubMaker {
  readonly #platforms: CataloguePlatforms;
  readonly #names: PlatformNames;
  readonly #surveys = new KeptValue<Promise<CatalogueSurvey>>();
  readonly #known = new KeptValue<KnownHub>();
  readonly #completed = new KeptValue<MakeHub>();
  #learned: PlatformCatalogue | null = null;

  constructor(private readonly parts: FilmDataHubParts) {
    const { titles, platforms, onChange } = parts;
    this.#platforms = platforms(titles.kind);
    this.#platforms.subscribe(() => {
      this.#learnTitles();
      onChange();
    });
    this.#names = new PlatformNames((language) => platforms(titles.kind, language), onChange);
  }

  async read() {
    const { titles, rows, ownList } = this.parts;
    void this.#platforms.ensureCatalogueLoaded();
    if (this.#platforms.catalogue) this.#names.ensureLoaded(titles.index.otherLanguages);
    // What arrives during the survey is not in it.
    const isAwaited = this.#platforms.isAwaited || titles.tmdbLists.isAwaited;
    const survey = await this.#survey();
    const { trending } = titles.tmdbLists;
    const topRated = titles.kind === 'series' ? null : rows.allTopRated;
    const { make, isFull } = this.#known.get([survey, isAwaited, trending, topRated], () =>
      knownHub(titles, {
        titles,
        survey,
        isAwaited,
        trending: matchTrending(titles, trending, survey),
        topRated: topRated ?? [],
      }),
    );
    if (isFull) return make;
    const makeOwn = await ownList.read();
    return this.#completed.get(
      [make, makeOwn],
      (): MakeHub => (viewer) => completeHub(make(viewer), makeOwn(viewer, survey.entryOf)),
    );
  }

  /** Lets a failed load repeat itself until the returned function is called. */
  watch() {
    return this.#platforms.watch();
  }

  dispose() {
    this.#platforms.dispose();
    this.#names.dispose();
  }

  #learnTitles() {
    const { catalogue } = this.#platforms;
    if (!catalogue || catalogue === this.#learned) return;
    this.#learned = catalogue;
    const { titles, learnTitles } = this.parts;
    learnTitles(titles.kind, [...catalogue.platforms.values(), catalogue.short].flat());
  }

  #survey() {
    const { titles, artworkUrls, identifyTitles } = this.parts;
    const { catalogue } = this.#platforms;
    return this.#surveys.get([titles.revision, catalogue, ...this.#names.catalogues], async () => {
      const survey = await surveyCatalogue({
        titles,
        catalogue,
        translations: this.#names.translations(),
        artworkUrls,
      });
      const unidentified = survey.popular.filter(({ entry }) => !entry.tmdbId);
      identifyTitles(unidentified.slice(0, MOST_IDENTIFIED));
      return survey;
    });
  }
}

interface KnownHub {
  readonly make: MakeHub;
  /** False when the list has to say more of itself. */
  readonly isFull: boolean;
}

function knownHub(titles: HubTitles, input: FilmDataInput): KnownHub {
  const { survey, isAwaited } = input;
  const hero = heroEntries(input);
  const rows = titles.kind === 'series' ? seriesRows(input) : filmRows(input);
  const hub = {
    kind: titles.kind,
    hero,
    isAwaitingHero: isAwaited && hero.length === 0,
    byPlatform: survey.byPlatform,
    genreNames: survey.catalogue?.genreNames ?? NO_GENRES,
  };
  const make: MakeHub = ({ progress, favourites }) => ({
    ...hub,
    rows: rows
      .map((row) => {
        if (row === 'resume') return resumeRow(progress);
        if (row === 'favourites') return favouritesRow(favourites, survey.entryOf);
        return row && 'entries' in row ? { ...row, entries: oneOfEach(titles, row.entries) } : row;
      })
      .filter((row) => row !== null),
  });
  return { make, isFull: isAwaited || rows.filter(isRowOfTitles).length >= FEWEST_ROWS };
}

const isRowOfTitles = (row: ReturnType<typeof filmRows>[number]) =>
  row !== null && typeof row === 'object' && 'entries' in row;

/** Adds what the list says of its titles to the little that film data knows of them. */
function completeHub<Progress>(
  known: CatalogueHub<Progress>,
  listed: CatalogueHub<Progress>,
): CatalogueHub<Progress> {
  const shown = new Set(known.hero.map(({ entry }) => entry));
  const others = listed.hero.filter(({ entry }) => !shown.has(entry));
  const ids = new Set<string>(known.rows.map(({ id }) => id));
  // Both are the newest titles.
  if (ids.has('recent') || ids.has('newEpisodes')) ids.add('listAdded').add('listNewest');
  return {
    ...known,
    hero: [...known.hero, ...others].slice(0, HERO_LENGTH),
    rows: [...known.rows, ...listed.rows.filter(({ id }) => !ids.has(id))],
  };
}
