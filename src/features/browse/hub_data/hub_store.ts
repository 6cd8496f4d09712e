import { ChangeNotifier } from '#core/change_notifier.ts';
import { MINUTE_MS } from '#core/days.ts';
import { Latest } from '#core/latest.ts';
import { reportBug } from '#core/services/failure.ts';
import type { KnownTitle, TitleKind } from '#core/titles.ts';
import {
  type CatalogueMatcher,
  type CatalogueTitle,
  catalogueRatingScale,
  entryOf,
  type FilmStore,
  isTmdbId,
  ROW_LENGTH,
  type SeriesStore,
  type Titles,
  titlesOf,
} from '#features/catalogue';
import type { ArtworkUrls } from '#features/metadata';
import type { PlatformCatalogue, PlatformCatalogueItem } from '#provider/catalogue/platform_catalogue.ts';
import type { PlatformKey } from '#text/platforms.ts';
import type { FilmRows } from '../data/film_rows.ts';
import type { SeriesRows } from '../data/series_rows.ts';
import { buildFilmHub, buildSeriesHub } from './build_hub.ts';
import type { CataloguePlatforms } from './catalogue_platforms.ts';
import {
  type CatalogueSurvey,
  type SurveyInput,
  surveyCatalogue,
  withoutCopies,
} from './catalogue_survey.ts';
import {
  type CatalogueHub,
  emptyHub,
  type HubEntry,
  type HubProgress,
  type HubRow,
  type PlatformPage,
} from './hub.ts';
import { buildListHub, completeHub } from './list_hub.ts';
import { bestCopyIn, type ListSurvey, surveyList } from './list_survey.ts';
import { PlatformNames } from './platform_names.ts';
import { buildPlatformPage } from './platform_page.ts';

const DEBOUNCE_MS = 250;
const MOST_IDENTIFIED = 1000;
/** With fewer rows of titles, film data says too little of the list, which then speaks for itself. */
const FEWEST_FROM_FILM_DATA = 3;
const NO_GENRES: ReadonlyMap<number, string> = new Map();

export interface HubStoreParts<Progress> {
  matcher: CatalogueMatcher;
  rows: { readonly films: FilmRows; readonly series: SeriesRows };
  /** In the interface language unless another one is given. */
  platforms: (kind: TitleKind, language?: string) => CataloguePlatforms;
  /** Whether film data describes the active playlist. Otherwise its hubs are made of what its list says. */
  hasFilmData: () => boolean;
  /** That of the interface. */
  language: () => string;
  /**
   * Subscribes to the playlists, and to the viewer's progress and favourites, which belong to a later
   * feature.
   */
  subscribe: (listener: () => void) => () => void;
  continueWatching: () => readonly Progress[];
  favourites: (kind: TitleKind) => readonly Pick<KnownTitle, 'title' | 'tmdbId' | 'year'>[];
  artworkUrls: Pick<ArtworkUrls, 'tmdb'>;
  /** Receives what the platform catalogue says in the viewer's language. */
  learnTitles: (kind: TitleKind, items: readonly PlatformCatalogueItem[]) => void;
  /** Receives the titles that were found in a playlist which names no TMDB ids. */
  identifyTitles: (entries: readonly HubEntry[]) => void;
}

/** Keeps the hubs of the Films and Series tabs up to date, from the moment a screen asks for them. */
export class HubStore<Progress extends HubProgress> extends ChangeNotifier {
  readonly #kinds = new Map<TitleKind, KindIndex<Progress>>();
  readonly #emptyHubs = { movie: emptyHub('movie'), series: emptyHub('series') };

  constructor(private readonly parts: HubStoreParts<Progress>) {
    super();
  }

  /**
   * Call it whenever a screen of that kind is shown. Resolves when the hub reflects what is loaded so far.
   */
  ensureKindIndexed(kind: TitleKind) {
    const index = this.#kinds.get(kind) ?? new KindIndex(kind, this.parts, () => this.notifyListeners());
    this.#kinds.set(kind, index);
    return index.update();
  }

  /** The first pages of a portal are too few titles to look for what film data lists, but enough to show. */
  get hasHubs() {
    return !this.parts.matcher.films.hasPages || !this.parts.hasFilmData();
  }

  /** False until the first hub of the current list has been built, so that screens can show a skeleton. */
  isIndexed(kind: TitleKind) {
    return !this.hasHubs || Boolean(this.#kinds.get(kind)?.hub);
  }

  hubOf(kind: TitleKind): CatalogueHub<Progress> {
    const hub = this.hasHubs ? this.#kinds.get(kind)?.hub : null;
    return hub ?? this.#emptyHubs[kind];
  }

  platformPage(platformKey: PlatformKey, kind: TitleKind) {
    return this.hasHubs ? (this.#kinds.get(kind)?.page(platformKey) ?? null) : null;
  }

  /** Called after a change of language. */
  refresh() {
    for (const index of this.#kinds.values()) void index.update();
  }

  /** Called at sign-out. Nothing is built or requested until a screen asks again. */
  reset() {
    for (const index of this.#kinds.values()) index.dispose();
    this.#kinds.clear();
    this.notifyListeners();
  }

  override dispose() {
    this.reset();
    super.dispose();
  }
}

class KindIndex<Progress extends HubProgress> {
  hub: CatalogueHub<Progress> | null = null;
  readonly #store: FilmStore | SeriesStore;
  readonly #rows: FilmRows | SeriesRows;
  readonly #platforms: CataloguePlatforms;
  readonly #platformNames: PlatformNames;
  readonly #builds = new Latest();
  readonly #pages = new Map<PlatformKey, PlatformPage | null>();
  readonly #unsubscribe: (() => void)[];
  #survey: {
    inputs: unknown[];
    result: Promise<CatalogueSurvey>;
    /** Walks the list when it is called first. */
    listSurvey: () => Promise<ListSurvey>;
  } | null = null;
  /** The survey as the hub shows it, with what it was made from. */
  #shown: { inputs: unknown[]; survey: CatalogueSurvey } | null = null;
  #copiesRevision = 0;
  #hubInputs: unknown[] = [];
  #learned: PlatformCatalogue | null = null;
  #generation: number;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly kind: TitleKind,
    private readonly parts: HubStoreParts<Progress>,
    private readonly onChange: () => void,
  ) {
    this.#store = titlesOf(parts.matcher, kind);
    this.#rows = titlesOf(parts.rows, kind);
    this.#generation = this.#store.loadGeneration;
    const schedule = () => this.#schedule();
    this.#platforms = parts.platforms(kind);
    this.#platformNames = new PlatformNames((language) => parts.platforms(kind, language), schedule);
    this.#unsubscribe = [
      this.#store.subscribe(schedule),
      parts.matcher.subscribe(schedule),
      this.#platforms.subscribe(() => {
        this.#learnTitles();
        schedule();
      }),
      parts.subscribe(schedule),
    ];
  }

  update() {
    if (!this.#store.hasPages && this.parts.hasFilmData()) {
      void this.#platforms.ensureCatalogueLoaded();
      if (this.#platforms.catalogue) this.#platformNames.ensureLoaded(this.#store.index.otherLanguages);
    }
    return this.#rebuild();
  }

  page(platformKey: PlatformKey) {
    if (this.hub && !this.#pages.has(platformKey))
      this.#pages.set(platformKey, buildPlatformPage(this.hub, platformKey, Date.now()));
    return this.#pages.get(platformKey);
  }

  dispose() {
    for (const unsubscribe of this.#unsubscribe) unsubscribe();
    clearTimeout(this.#timer);
    this.#builds.cancel();
    this.#platforms.reset();
    this.#platformNames.dispose();
  }

  #schedule() {
    // Another playlist or profile must not see the old hub, not even until the timer fires.
    if (this.#generation !== this.#store.loadGeneration) {
      this.#generation = this.#store.loadGeneration;
      this.#builds.cancel();
      this.#survey = null;
      this.#hubInputs = [];
      this.#show(null);
    }
    clearTimeout(this.#timer);
    const { revision } = this.#store.copies;
    const hasNewCopies = revision !== this.#copiesRevision;
    this.#copiesRevision = revision;
    // They become known while a screen opens, and must be gone before it is drawn.
    if (hasNewCopies) return void this.update().catch(reportBug);
    this.#timer = setTimeout(() => void this.update().catch(reportBug), DEBOUNCE_MS);
  }

  async #rebuild() {
    const { kind, parts } = this;
    const store = this.#store;
    const hasFilmData = parts.hasFilmData();
    if (store.hasPages && hasFilmData) return;
    const build = this.#builds.next();
    const known = this.#survey?.result;
    // What arrives during the survey is not in it.
    const isAwaitingFilmData = hasFilmData && (this.#platforms.isAwaited || store.tmdbLists.isAwaited);
    const { result, listSurvey } = this.#surveyed(hasFilmData);
    const walked = await result;
    if (!build.isCurrent) return;
    if (hasFilmData && result !== known)
      parts.identifyTitles(
        walked.popular.filter(({ entry }) => !isTmdbId(entry.tmdbId)).slice(0, MOST_IDENTIFIED),
      );

    const survey = this.#withoutCopies(walked);
    const progress = parts
      .continueWatching()
      .filter(({ mediaType }) => (mediaType === 'episode') === (kind === 'series'));
    const favourites = this.#listedFavourites();
    const trending = store.tmdbLists.trending;
    const topRatedMatched = kind === 'series' ? [] : this.#rows.allTopRated;
    const inputs = [
      survey,
      isAwaitingFilmData,
      trending,
      kind === 'series' || topRatedMatched,
      // Within a minute nothing that a hub shows of a position changes noticeably.
      progress.map(({ streamId, positionMs }) => `${streamId}@${Math.floor(positionMs / MINUTE_MS)}`).join(),
      favourites.map(({ id }) => id).join(),
      parts.language(),
    ];
    if (areSame(inputs, this.#hubInputs)) return;
    const input = {
      titles: store,
      survey,
      isAwaitingFilmData,
      genreNames: (hasFilmData && this.#platforms.catalogue?.genreNames) || NO_GENRES,
      trending,
      topRatedMatched,
      favourites,
      progress,
      now: Date.now(),
    };
    let hub = hasFilmData ? (kind === 'series' ? buildSeriesHub(input) : buildFilmHub(input)) : null;
    if (!hub || !(isAwaitingFilmData || hub.rows.filter(isRowOfTitles).length >= FEWEST_FROM_FILM_DATA)) {
      const list = await listSurvey();
      if (!build.isCurrent) return;
      const listed = buildListHub(kind, {
        ...input,
        list,
        allCategories: store.categories,
        bestCopyOf: bestCopyIn(store),
        ratingScale: catalogueRatingScale(store.items),
        language: parts.language(),
      });
      hub = hub ? completeHub(hub, listed) : listed;
    }
    this.#hubInputs = inputs;
    this.#show(hub);
  }

  #withoutCopies(walked: CatalogueSurvey) {
    const { copies }: Pick<Titles, 'copies'> = this.#store;
    const inputs = [walked, copies.revision];
    if (!this.#shown || !areSame(inputs, this.#shown.inputs))
      this.#shown = { inputs, survey: withoutCopies(walked, copies) };
    return this.#shown.survey;
  }

  #learnTitles() {
    const { catalogue } = this.#platforms;
    if (!catalogue || catalogue === this.#learned) return;
    this.#learned = catalogue;
    this.parts.learnTitles(this.kind, [...catalogue.platforms.values(), catalogue.short].flat());
  }

  #listedFavourites() {
    const { kind, parts } = this;
    const { matcher } = parts;
    const listed: CatalogueTitle[] = [];
    const missing: number[] = [];
    for (const { title, tmdbId, year } of parts.favourites(kind)) {
      const entry = entryOf(matcher.find({ kind, title, tmdbId, year, isOwn: true }));
      if (entry) listed.push(entry);
      else if (tmdbId) missing.push(tmdbId);
    }
    // The matcher notifies this index if that helps.
    if (listed.length < ROW_LENGTH)
      for (const tmdbId of missing.slice(0, ROW_LENGTH)) void matcher.learnNamesLater(kind, tmdbId);
    const { copies }: Pick<Titles, 'copies'> = this.#store;
    return copies.oneOfEach(listed);
  }

  #surveyed(hasFilmData: boolean) {
    const store = this.#store;
    const catalogue = hasFilmData ? this.#platforms.catalogue : null;
    const names = this.#platformNames;
    const readsArabic = this.parts.language() === 'ar';
    const { isRowTitle }: Pick<SurveyInput, 'isRowTitle'> = this.#rows;
    const inputs = [
      store.revision,
      store.categories,
      hasFilmData || readsArabic,
      catalogue,
      ...(hasFilmData ? names.catalogues : []),
    ];
    if (!this.#survey || !areSame(inputs, this.#survey.inputs)) {
      const input = {
        items: store.items,
        visibleCategories: store.visibleCategories(),
        now: Date.now(),
      };
      const survey = surveyCatalogue({
        ...input,
        kind: this.kind,
        titles: store,
        isRowTitle,
        catalogue,
        translations: hasFilmData ? names.translations() : new Map(),
        artworkUrls: this.parts.artworkUrls,
      });
      let list: Promise<ListSurvey> | undefined;
      const listSurvey = () => {
        list ??= surveyList({
          ...input,
          isVisible: store.isVisible,
          // Rows take titles in Arabic letters for unreadable.
          isReadable: (title) => readsArabic || isRowTitle(title),
          ratingScale: catalogueRatingScale(store.items),
        });
        return list;
      };
      if (!hasFilmData) void listSurvey();
      this.#survey = { inputs, result: survey, listSurvey };
    }
    return this.#survey;
  }

  #show(hub: CatalogueHub<Progress> | null) {
    if (hub?.byPlatform !== this.hub?.byPlatform) this.#pages.clear();
    this.hub = hub;
    this.onChange();
  }
}

/** The viewer's own rows say nothing of how much film data knows. */
const isRowOfTitles = ({ id, kind }: HubRow<unknown>) =>
  (kind === 'posters' || kind === 'top10') && id !== 'favorites';

const areSame = (a: readonly unknown[], b: readonly unknown[]) =>
  a.length === b.length && a.every((value, at) => value === b[at]);
