import { ChangeNotifier } from '#core/change_notifier.ts';
import { MINUTE_MS } from '#core/days.ts';
import { KeptValue } from '#core/kept_value.ts';
import { Latest } from '#core/latest.ts';
import { reportBug } from '#core/services/failure.ts';
import type { KnownTitle, TitleKind } from '#core/titles.ts';
import {
  type CatalogueMatcher,
  type CatalogueTitle,
  entryOf,
  ROW_LENGTH,
  titlesOf,
  withUnchangedOf,
} from '#features/catalogue';
import type { PlatformKey } from '#text/platforms.ts';
import type { FilmRows } from '../data/film_rows.ts';
import type { SeriesRows } from '../data/series_rows.ts';
import { FilmDataHub, type FilmDataHubParts } from './film_data_hub.ts';
import {
  type CatalogueHub,
  emptyHub,
  type HubMaker,
  type HubProgress,
  type HubTitles,
  type MakeHub,
  type PlatformPage,
} from './hub.ts';
import { oneOfEach } from './hub_entries.ts';
import { OwnListHub } from './own_list_hub.ts';
import { buildPlatformPage } from './platform_page.ts';

const DEBOUNCE_MS = 250;

export interface HubStoreParts<Progress>
  extends Pick<FilmDataHubParts, 'platforms' | 'artworkUrls' | 'learnTitles' | 'identifyTitles'> {
  matcher: CatalogueMatcher;
  rows: { readonly films: FilmRows; readonly series: SeriesRows };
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

  /** Lets film data that could not be loaded be asked for again until the returned function is called. */
  watch(kind: TitleKind) {
    return this.#kinds.get(kind)?.watch() ?? (() => {});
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
  readonly #titles: HubTitles & { readonly loadGeneration: number; readonly hasPages: boolean };
  readonly #filmData: FilmDataHub;
  readonly #ownList: OwnListHub;
  /** Makes the hub from the list as it was read last. */
  #make: MakeHub | null = null;
  readonly #made = new KeptValue<CatalogueHub<Progress>>();
  readonly #pages = new KeptValue<Map<PlatformKey, PlatformPage | null>>();
  readonly #readings = new Latest();
  readonly #unsubscribe: (() => void)[];
  #generation: number;
  #revision: number;
  /** That of the list when it was read last. */
  #readRevision = -1;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly kind: TitleKind,
    private readonly parts: HubStoreParts<Progress>,
    private readonly onChange: () => void,
  ) {
    const titles = titlesOf(parts.matcher, kind);
    const rows = titlesOf(parts.rows, kind);
    this.#titles = titles;
    this.#generation = titles.loadGeneration;
    this.#revision = titles.revision;
    const schedule = () => this.#schedule();
    this.#ownList = new OwnListHub({ titles, language: parts.language });
    this.#filmData = new FilmDataHub({ ...parts, titles, rows, ownList: this.#ownList, onChange: schedule });
    this.#unsubscribe = [
      titles.subscribe(schedule),
      parts.matcher.subscribe(schedule),
      parts.subscribe(schedule),
    ];
  }

  async update() {
    const maker = this.#maker;
    if (!maker) return;
    const reading = this.#readings.next();
    const { revision } = this.#titles;
    const make = await maker.read();
    if (!reading.isCurrent) return;
    this.#make = make;
    this.#readRevision = revision;
    this.#show();
  }

  watch() {
    return this.#filmData.watch();
  }

  page(platform: PlatformKey) {
    const { hub } = this;
    if (!hub) return null;
    const { revision } = this.#titles;
    const pages = this.#pages.get([hub.byPlatform, revision], () => new Map());
    if (!pages.has(platform)) {
      const read = hub.byPlatform.get(platform) ?? [];
      // The check takes 20 ms for 30,000 titles, and is only needed until the list has been read again.
      const entries = revision === this.#readRevision ? read : oneOfEach(this.#titles, read);
      pages.set(platform, buildPlatformPage(hub, platform, entries, this.#titles.isComplete));
    }
    return pages.get(platform);
  }

  dispose() {
    for (const unsubscribe of this.#unsubscribe) unsubscribe();
    clearTimeout(this.#timer);
    this.#readings.cancel();
    this.#filmData.dispose();
  }

  /** Null for the pages of a portal in which film data would be looked for. */
  get #maker(): HubMaker | null {
    if (!this.parts.hasFilmData()) return this.#ownList;
    return this.#titles.hasPages ? null : this.#filmData;
  }

  #schedule() {
    const { loadGeneration, revision } = this.#titles;
    // Another playlist or profile must not see the old hub, not even until the timer fires.
    if (this.#generation !== loadGeneration) {
      this.#generation = loadGeneration;
      this.#readings.cancel();
      this.#make = null;
      this.hub = null;
      this.onChange();
    }
    // Entries turn out to be one title while a screen opens. Their tiles must be gone before it is drawn.
    if (this.#revision !== revision) {
      this.#revision = revision;
      this.#show();
    }
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => void this.update().catch(reportBug), DEBOUNCE_MS);
  }

  #show() {
    const make = this.#make;
    if (!make) return;
    const progress = this.parts
      .continueWatching()
      .filter(({ mediaType }) => (mediaType === 'episode') === (this.kind === 'series'));
    const favourites = this.#listedFavourites();
    const inputs = [
      make,
      this.#titles.revision,
      // Within a minute nothing that a hub shows of a position changes noticeably.
      progress.map(({ streamId, positionMs }) => `${streamId}@${Math.floor(positionMs / MINUTE_MS)}`).join(),
      favourites.map(({ id }) => id).join(),
    ];
    const hub = this.#made.get(inputs, () => this.#reuse(make({ progress, favourites })));
    if (hub === this.hub) return;
    this.hub = hub;
    this.onChange();
  }

  /** Rows that are as before stay the same objects, so that they are not drawn again. */
  #reuse(hub: CatalogueHub<Progress>): CatalogueHub<Progress> {
    return {
      ...hub,
      hero: withUnchangedOf(this.hub?.hero, hub.hero),
      rows: withUnchangedOf(this.hub?.rows, hub.rows),
    };
  }

  #listedFavourites() {
    const { kind, parts } = this;
    const { matcher } = parts;
    const listed = new Set<CatalogueTitle>();
    const missing: number[] = [];
    for (const { title, tmdbId, year } of parts.favourites(kind)) {
      const entry = entryOf(matcher.find({ kind, title, tmdbId, year, isOwn: true }));
      if (entry) listed.add(this.#titles.tileOf(entry));
      else if (tmdbId) missing.push(tmdbId);
    }
    // The matcher notifies this index if that helps.
    if (listed.size < ROW_LENGTH)
      for (const tmdbId of missing.slice(0, ROW_LENGTH)) void matcher.learnNamesLater(kind, tmdbId);
    return [...listed];
  }
}
