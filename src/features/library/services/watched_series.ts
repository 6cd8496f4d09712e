import {
  type CatalogueMatcher,
  type CatalogueServices,
  entryOf,
  type KnownEpisodes,
  type SeriesStore,
} from '#features/catalogue';
import { versionIdsOf } from '../rules/compare_saved.ts';
import { isStillWatched } from '../rules/title_progress.ts';
import type { WatchProgressItem } from './watch_progress_item.ts';

/** Tells which episodes the device knows of a series that somebody watches. It makes no request. */
export class WatchedSeries {
  /** By the stored id and the name of a series, because looking up a title takes long. */
  #versions = new Map<string, readonly number[]>();
  #revision = -1;

  constructor(
    private readonly catalogue: Pick<CatalogueServices, 'episodeLists'> & {
      readonly series: Pick<SeriesStore, 'byId' | 'revision' | 'subscribe'>;
      readonly catalogueMatcher: Pick<CatalogueMatcher, 'find'>;
    },
  ) {}

  /** Changes whenever `episodesOf` may return something else. */
  get revision() {
    return `${this.catalogue.episodeLists.revision} ${this.catalogue.series.revision}`;
  }

  /** Calls the listener when the revision has changed. */
  subscribe(listener: () => void) {
    let { revision } = this;
    const look = () => {
      if (revision === this.revision) return;
      revision = this.revision;
      listener();
    };
    this.catalogue.episodeLists.subscribe(look);
    this.catalogue.series.subscribe(look);
  }

  /** Reads what an earlier run has stored. */
  load() {
    return this.catalogue.episodeLists.load();
  }

  /** `entries` are those of one series, newest first. The version watched last comes first. */
  readonly episodesOf = (entries: readonly WatchProgressItem[]): KnownEpisodes => {
    const watched = new Map<number, WatchProgressItem>();
    for (const entry of entries)
      if (entry.seriesId !== undefined && !entry.elsewhere && !watched.has(entry.seriesId))
        watched.set(entry.seriesId, entry);
    const ids = [...watched].map(([seriesId, entry]) => this.#versionsOf(seriesId, entry));
    return this.catalogue.episodeLists.of([
      ...new Set([...ids.flatMap(([own]) => own ?? []), ...ids.flat()]),
    ]);
  };

  #versionsOf(seriesId: number, entry: WatchProgressItem) {
    const { revision } = this.catalogue.series;
    if (revision !== this.#revision) this.#versions = new Map();
    this.#revision = revision;
    const key = `${seriesId} ${entry.tmdbId} ${entry.title}`;
    const versions = this.#versions.get(key) ?? this.#findVersions(seriesId, entry);
    this.#versions.set(key, versions);
    return versions;
  }

  /** The provider may have given the series another id, and its old one to another series. */
  #findVersions(seriesId: number, entry: WatchProgressItem) {
    const { title, tmdbId, year } = entry;
    const { series, catalogueMatcher } = this.catalogue;
    const listed = series.byId(seriesId);
    if (listed && isStillWatched(entry, listed)) return [seriesId, ...versionIdsOf(listed)];
    const moved = entryOf(catalogueMatcher.find({ kind: 'series', title, tmdbId, year, isOwn: true }));
    if (moved) return versionIdsOf(moved);
    return listed ? [] : [seriesId];
  }
}
