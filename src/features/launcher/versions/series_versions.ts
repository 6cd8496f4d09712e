import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import { reportBug } from '#core/services/failure.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import {
  type EpisodeNumber,
  episodesInOrder,
  episodesOf,
  hasEpisodes,
  isWholeDetail,
} from '#features/catalogue';
import { descriptiveLabel, seriesQuality } from '#features/player';
import type { Series, TitleVersion } from '#provider/catalogue/records.ts';
import type { EpisodeItem, SeriesDetail } from '#provider/catalogue/series_detail.ts';
import { episodeByNumber, type SeasonEntry, seasonEntries } from '../rules/episode_lists.ts';
import { withoutBackups } from './without_backups.ts';

const OTHER_VERSIONS_MS = 8000;

export type DetailStream = (seriesId: number) => AsyncIterable<SeriesDetail>;

export interface LocatedEpisode {
  readonly versionId: number;
  readonly episode: EpisodeItem;
}

export interface SeasonPickerEntry extends SeasonEntry {
  /** Set when only another version has the season. */
  readonly version: { readonly versionId: number; readonly name: string | null } | null;
}

interface DetailLoad {
  readonly first: Promise<SeriesDetail | null>;
  readonly last: Promise<SeriesDetail | null>;
  /** When it ended without any episodes, which can be a short failure of the provider. */
  emptySince?: number;
}

/**
 * The episode lists of all versions that one playlist has of a series. Each is requested once, and again only if
 * something was missing.
 */
export class SeriesVersions {
  readonly #loads = new Map<number, DetailLoad>();
  readonly #arrived = new Map<number, SeriesDetail>();
  readonly #measured = new WeakMap<SeriesDetail, string | null>();

  constructor(
    readonly series: Series,
    readonly playlistId: string,
    private readonly stream: DetailStream,
  ) {}

  /** The ids of the versions that are no backups. */
  get ids() {
    return withoutBackups(this.series.versions).map(({ id }) => id);
  }

  /** Takes a detail that has been loaded elsewhere. */
  seed(versionId: number, detail: SeriesDetail | null | undefined) {
    if (!hasEpisodes(detail)) return;
    this.#arrived.set(versionId, detail);
    const loaded = Promise.resolve(detail);
    if (isWholeDetail(detail)) this.#loads.set(versionId, { first: loaded, last: loaded });
  }

  /** Returns what has arrived so far, without a request. */
  peek(versionId: number) {
    return this.#arrived.get(versionId) ?? null;
  }

  /** Resolves as soon as the episodes are known, or with null when no source has any. */
  async versionDetail(versionId: number) {
    return this.peek(versionId) ?? this.#load(versionId).first;
  }

  /** Resolves when every source has responded. It asks them again if film data owes something. */
  fullDetail(versionId: number) {
    return this.#load(versionId).last;
  }

  /** Waits for all versions, but not for ever: one that stays silent counts as having no episodes. */
  async loadAll(timeoutMs = OTHER_VERSIONS_MS) {
    await waitAtMost(timeoutMs, Promise.all(this.ids.map((id) => this.versionDetail(id))), null);
  }

  /** Finds an episode in the given version, or else in the best other version that has it. */
  async locate(wanted: EpisodeNumber, versionId: number) {
    if (!episodeByNumber(await this.versionDetail(versionId), wanted)) await this.loadAll();
    return this.locateNow(wanted, versionId);
  }

  /** The same among the details that have arrived. An episode's own id wins, because numbers can repeat. */
  locateNow(wanted: EpisodeNumber & { id?: string }, versionId: number): LocatedEpisode | null {
    for (const id of [versionId, ...this.#bestFirst().map(({ id }) => id), ...this.#arrived.keys()]) {
      const season = this.peek(id)?.episodesBySeason.get(wanted.season);
      const episode = season?.find((each) => each.id === wanted.id) ?? episodeByNumber(this.peek(id), wanted);
      if (episode) return { versionId: id, episode };
    }
    return null;
  }

  /** Every episode that has arrived: those of the given version, and what only others have. */
  episodes(versionId: number) {
    const ids = new Set([versionId, ...this.#bestFirst().map(({ id }) => id)]);
    return episodesInOrder([...ids].flatMap((id) => this.peek(id) ?? []).map(episodesOf));
  }

  /** The seasons of a version, plus those that it can borrow from the other versions that have arrived. */
  seasonPickerEntries(versionId: number): SeasonPickerEntry[] {
    const entries = new Map<number, SeasonPickerEntry>();
    const add = (id: number, version: SeasonPickerEntry['version']) => {
      const detail = this.peek(id);
      for (const entry of detail ? seasonEntries(detail) : [])
        if (!entries.has(entry.season)) entries.set(entry.season, { ...entry, version });
    };
    add(versionId, null);
    for (const version of this.#bestFirst())
      add(version.id, { versionId: version.id, name: this.versionLabel(version) });
    return [...entries.values()].sort((a, b) => a.season - b.season);
  }

  /** What the video sizes of its episodes say. A page asks at each key, and a series can have thousands. */
  measuredQuality(versionId: number) {
    const detail = this.peek(versionId);
    if (!detail) return null;
    const known = this.#measured.get(detail);
    if (known !== undefined) return known;
    const quality = seriesQuality(episodesOf(detail));
    this.#measured.set(detail, quality);
    return quality;
  }

  /** The version's label, corrected by the measured quality. Null when neither says anything. */
  versionLabel({ id, quality, qualityKnown }: TitleVersion) {
    const measured = this.measuredQuality(id);
    return qualityKnown && quality.trim() ? descriptiveLabel(quality.trim(), measured) : measured;
  }

  #bestFirst() {
    return withoutBackups(this.series.versions)
      .map((version) => ({ version, score: qualityScore(this.versionLabel(version)) }))
      .sort((a, b) => b.score - a.score)
      .map(({ version }) => version);
  }

  #load(versionId: number) {
    const known = this.#loads.get(versionId);
    if (known && (known.emptySince === undefined || isYoungerThan(MINUTE_MS, known.emptySince))) return known;
    let deliver = (_: SeriesDetail | null) => {};
    const first = new Promise<SeriesDetail | null>((resolve) => {
      deliver = resolve;
    });
    const readAll = async () => {
      for await (const detail of this.stream(versionId)) {
        if (!hasEpisodes(detail)) continue;
        this.#arrived.set(versionId, detail);
        deliver(detail);
      }
    };
    const last = readAll()
      .catch(reportBug)
      .then(() => {
        deliver(null);
        const detail = this.peek(versionId);
        if (!detail) load.emptySince = Date.now();
        else if (!isWholeDetail(detail)) this.#loads.delete(versionId);
        return detail;
      });
    const load: DetailLoad = { first, last };
    this.#loads.set(versionId, load);
    return load;
  }
}

const SCORES = [
  /480|(?<![a-z])sd(?![a-z])/i,
  /720|(?<![a-z])hd(?![a-z])/i,
  /1080|fhd|full\s*hd/i,
  /fhd\s*\+/i,
  /4k|uhd|2160/i,
];

/** From 0 for a name without a quality to 5 for 4K. */
export const qualityScore = (name: string | null) =>
  SCORES.findLastIndex((pattern) => pattern.test(name ?? '')) + 1;
