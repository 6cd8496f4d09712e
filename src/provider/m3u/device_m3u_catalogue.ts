import { isYoungerThan, MINUTE_MS } from '#core/days.ts';
import type { PerformanceTier } from '#core/device_facts.ts';
import { createLog } from '#core/log.ts';
import { ignoreExpectedFailure, orNull, toFailure } from '#core/services/failure.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { waitAtMost } from '#core/wait_at_most.ts';
import { Failure, type FailureCode, type FilePath } from '#platform/contract.ts';
import type { Platform } from '#platform/platform.ts';
import { splitStreamAddress } from '#text/m3u/stream_address.ts';
import type { CatalogueItems } from '../catalogue/records.ts';
import type { CategoryRow } from '../catalogue/rows.ts';
import { normalizeUrl } from '../normalize_url.ts';
import type { ProviderClient } from '../provider_client.ts';
import { ProviderHealth } from '../provider_health.ts';
import type { ProviderWork } from '../provider_work.ts';
import type { StreamHeaders } from '../streams/stream_headers.ts';
import { parseXtreamSeriesInfo } from '../xtream/series_info.ts';
import type { BuiltCatalogue } from './build_catalogue.ts';
import { CatalogueShelf, type ShelvedCatalogue } from './catalogue_shelf.ts';
import { M3uCatalogue, type M3uListOptions } from './m3u_catalogue.ts';
import { m3uSizeLimit } from './m3u_size_limit.ts';

const log = createLog('M3U');

/** A playlist is not downloaded again within this time. */
const CURRENT_MS = 10 * MINUTE_MS;
/** Neither is one that failed within this time, unless the viewer asks. */
const FAILURE_REMEMBERED_MS = 10 * MINUTE_MS;
/**
 * Short, because the connection may be back soon and the viewer may retry. Only
 * concurrent loads share the failure.
 */
const LOST_CONNECTION_REMEMBERED_MS = 5000;
/**
 * A viewer who wants to play something waits this long for the playlist. The
 * backend may know the address too.
 */
const LONGEST_WAIT_MS = 12_000;
const LASTING_FAILURES: ReadonlySet<FailureCode> = new Set(['address', 'format', 'too-large']);

/**
 * How recent a catalogue has to be:
 * - `refresh` for loads: the playlist is read anew when that was done more than 10 minutes ago;
 * - `use` for playing and details: any does. If there is none, the playlist is read first if that is quick;
 * - `at-hand` for what can do without: like `use`, but nobody waits for the reading.
 */
export type CatalogueNeed = 'refresh' | 'use' | 'at-hand';

export interface DeviceM3uCatalogueOptions {
  platform: Pick<Platform, 'files' | 'http'>;
  work: ProviderWork;
  health?: ProviderHealth;
  streamHeaders?: Pick<StreamHeaders, 'rememberStreamHeaders'>;
  performanceTier: PerformanceTier;
  now?: () => number;
}

interface Import {
  /** Where the catalogue is written. Null when the provider is left alone for a while. */
  place: Promise<ShelvedCatalogue | null>;
  /** Null when the import failed. */
  catalogue: Promise<M3uCatalogue | null>;
}

interface PluggedPlaylist {
  address: string;
  playlistId: string;
  key: Promise<string>;
  /** Null until the catalogue has been looked up on the disk. */
  catalogue: M3uCatalogue | null;
  importing: Import | null;
  /** Why the latest import failed, if it did, and when. */
  failure: Failure | null;
  failedAt: number;
  /** When the latest import ended well. */
  readAt: number;
  repairedAt: number;
  unplugged: AbortController;
}

/**
 * The active M3U playlist, which the device downloads and parses itself. Methods do not reject: null means
 * that the data is unavailable, or that another playlist became active meanwhile.
 */
export class DeviceM3uCatalogue implements ProviderClient {
  readonly listsAll = true;
  readonly linksExpire = false;
  readonly hasExactAddresses = true;
  readonly #options: DeviceM3uCatalogueOptions;
  readonly #now: () => number;
  readonly #shelf: CatalogueShelf;
  readonly #health: ProviderHealth;
  #plugged: PluggedPlaylist | null = null;
  #generation = 0;

  constructor(options: DeviceM3uCatalogueOptions) {
    this.#options = options;
    this.#now = options.now ?? (() => Date.now());
    this.#shelf = new CatalogueShelf(options.platform.files, this.#now);
    this.#health = options.health ?? new ProviderHealth();
  }

  get generation() {
    return this.#generation;
  }

  /** Why the latest import of the active playlist failed. Null after one that succeeded. */
  get failure() {
    return this.#plugged?.failure ?? null;
  }

  /** Call it without arguments when no M3U playlist is active. */
  setDeviceM3uAddress(url = '', playlistId = '') {
    const address = normalizeUrl(url);
    const isSame = this.#plugged?.address === address && this.#plugged.playlistId === playlistId;
    if (isSame) return;
    this.#unplug();
    if (address && playlistId)
      this.#plugged = {
        address,
        playlistId,
        key: keyOf(address),
        catalogue: null,
        importing: null,
        failure: null,
        failedAt: 0,
        readAt: 0,
        repairedAt: Number.NEGATIVE_INFINITY,
        unplugged: new AbortController(),
      };
    // With an active playlist, each import tidies up instead.
    else this.#shelf.tidy().catch(ignoreExpectedFailure);
  }

  /** Films, series or channels; the worker that groups them also stores them at `path`. */
  async fetchList<Kind extends CatalogueKind>(
    kind: Kind,
    { need = 'refresh', ...options }: M3uListOptions & { need?: CatalogueNeed | undefined } = {},
  ): Promise<{ items: CatalogueItems[Kind][]; storedAt: FilePath | null } | null> {
    const early = need === 'refresh' ? this.#listWhileWritten(kind, options) : null;
    return this.#ask(need, async (catalogue) => {
      const list = (await early) ?? (await catalogue.list(kind, options));
      // The first channel that is chosen should start at once.
      if (kind === 'channel') void catalogue.loadLiveUrls();
      return list;
    });
  }

  /** Returns the playlist's own categories. Uses an older catalogue when the download fails. */
  async fetchCategories(kind: CatalogueKind): Promise<CategoryRow[] | null> {
    const ask = (catalogue: M3uCatalogue) => catalogue.categories(kind);
    return (await this.#ask('refresh', ask)) ?? this.#ask('at-hand', ask);
  }

  async hasCatalogue() {
    return (await this.listReadAt()) !== null;
  }

  async listReadAt() {
    const stored = this.#plugged && (await this.#stored(this.#plugged));
    return stored?.savedAt ?? null;
  }

  async seriesDetail(seriesId: number) {
    return parseXtreamSeriesInfo(await this.#ask('use', (catalogue) => catalogue.seriesInfo(seriesId)));
  }

  seriesOfEpisode(episodeId: number) {
    return this.#ask('at-hand', (catalogue) => catalogue.seriesOfEpisode(episodeId));
  }

  async filmStreamUrl(streamId: number) {
    return this.#addressIn(await this.#ask('use', (catalogue) => catalogue.streamUrl(streamId)));
  }

  episodeStreamUrl(episodeId: number) {
    return this.filmStreamUrl(episodeId);
  }

  async liveStreamUrl(streamId: number) {
    const line = await this.#ask('use', async (catalogue) => {
      await catalogue.loadLiveUrls();
      return catalogue.liveUrl(streamId);
    });
    return this.#addressIn(line);
  }

  /** Deletes the catalogue of a playlist that was removed or got another address. It holds the login. */
  async forgetPlaylist(url: string) {
    const address = normalizeUrl(url);
    if (address !== this.#plugged?.address) await this.#shelf.remove(await keyOf(address));
  }

  /** Deletes the catalogues of all playlists: they hold the addresses with their logins. */
  async forget() {
    this.#unplug();
    await this.#shelf.clear();
  }

  dispose() {
    this.#unplug();
  }

  /** Also remembers the headers that the stream's line asks for. */
  #addressIn(line: string | null) {
    if (line === null) return null;
    const { address, headers } = splitStreamAddress(line);
    this.#options.streamHeaders?.rememberStreamHeaders(address, headers);
    return address;
  }

  #unplug() {
    this.#generation++;
    if (!this.#plugged) return;
    this.#plugged.unplugged.abort();
    this.#plugged = null;
    this.#health.reset();
  }

  /**
   * A download asks several times, and is repeated only after minutes, so one that fails says enough. Returns
   * what the failure means.
   */
  async #reportFailure(plugged: PluggedPlaylist, failure: Failure) {
    const { http } = this.#options.platform;
    const isOnline = await http.hasInternetFor(plugged.address);
    if (plugged !== this.#plugged) return failure;
    if (failure.code !== 'denied') this.#health.failed(failure, isOnline, { isCertain: true });
    else if (!this.#health.accountRefused()) return new Failure('unavailable', failure.message);
    return failure;
  }

  async #ask<Answer>(need: CatalogueNeed, ask: (catalogue: M3uCatalogue) => Promise<Answer>) {
    const plugged = this.#plugged;
    const catalogue = plugged && (await this.#ensure(plugged, need));
    if (!catalogue || plugged !== this.#plugged) return null;
    let answer = await ask(catalogue);
    if (catalogue.isDamaged && plugged === this.#plugged) {
      const repairing = this.#repair(plugged, catalogue);
      const repaired = need === 'at-hand' ? null : await repairing;
      if (repaired) answer = await ask(repaired);
    }
    return plugged === this.#plugged ? answer : null;
  }

  /** Imports the playlist again. The damaged catalogue stays in use until that succeeds. */
  async #repair(plugged: PluggedPlaylist, damaged: M3uCatalogue) {
    if (plugged.catalogue !== damaged) return plugged.catalogue;
    // A disk that damages every copy must not cause a download for every request.
    if (isYoungerThan(CURRENT_MS, plugged.repairedAt, this.#now())) return null;
    const repaired = await this.#importOnce(plugged).catalogue;
    if (!repaired || repaired === damaged) return null;
    plugged.repairedAt = this.#now();
    await this.#options.platform.files.delete(damaged.directory).catch(ignoreExpectedFailure);
    return repaired;
  }

  async #ensure(plugged: PluggedPlaylist, need: CatalogueNeed) {
    const stored = await this.#stored(plugged);
    if (need === 'refresh' ? this.#isCurrent(plugged, stored) : stored) return stored;
    const { catalogue } = this.#importOnce(plugged);
    if (need === 'refresh') return catalogue;
    return need === 'at-hand' ? null : waitAtMost(LONGEST_WAIT_MS, catalogue, null);
  }

  /**
   * Reads a list while the playlist still arrives, because reading the names takes as long as the download.
   * Null when nothing is imported, or when the import fails or needs a second pass.
   */
  async #listWhileWritten<Kind extends CatalogueKind>(kind: Kind, options: M3uListOptions) {
    const plugged = this.#plugged;
    // Series are written at the end.
    if (!plugged || kind === 'series' || this.#isCurrent(plugged, await this.#stored(plugged))) return null;
    const { place, catalogue } = this.#importOnce(plugged);
    const growing = await place;
    if (!growing) return null;
    const stop = new AbortController();
    void catalogue.then((whole) => {
      if (whole?.directory !== growing.directory) stop.abort();
    });
    const early = new M3uCatalogue(growing, this.#options.work);
    return early.list(kind, { ...options, isGrowing: true }, stop.signal);
  }

  #importOnce(plugged: PluggedPlaylist) {
    if (!plugged.importing) {
      const place = this.#placeForImport(plugged);
      const catalogue = place.then((found) => found && this.#import(plugged, found));
      plugged.importing = {
        place,
        catalogue: catalogue.finally(() => {
          plugged.importing = null;
        }),
      };
    }
    return plugged.importing;
  }

  async #stored(plugged: PluggedPlaylist) {
    if (plugged.catalogue) return plugged.catalogue;
    const found = await this.#shelf.newest(await plugged.key).catch((error) => {
      log('no catalogue:', toFailure(error).code);
      return null;
    });
    // A new one may have been made meanwhile.
    plugged.catalogue ??= found && new M3uCatalogue(found, this.#options.work);
    return plugged.catalogue;
  }

  /** Whether the viewer wants another list than the one that is known, or one at last. */
  #isAskedAgain({ catalogue, readAt, failedAt }: PluggedPlaylist) {
    const lastAt = Math.max(catalogue?.savedAt ?? 0, readAt, failedAt);
    return lastAt > 0 && !this.#health.isStillTrue(lastAt);
  }

  #isCurrent(plugged: PluggedPlaylist, catalogue: M3uCatalogue | null) {
    if (!catalogue) return false;
    return [catalogue.savedAt, plugged.readAt].some(
      (time) => isYoungerThan(CURRENT_MS, time, this.#now()) && this.#health.isStillTrue(time),
    );
  }

  async #placeForImport(plugged: PluggedPlaylist): Promise<ShelvedCatalogue | null> {
    const key = await plugged.key;
    if (isLeftAlone(plugged, this.#now(), this.#health.isStillTrue(plugged.failedAt))) return null;
    return this.#shelf.placeFor(key);
  }

  async #import(plugged: PluggedPlaylist, { directory, savedAt }: ShelvedCatalogue) {
    const { address, unplugged } = plugged;
    const { work, performanceTier } = this.#options;
    const key = await plugged.key;
    let built: BuiltCatalogue | null;
    try {
      const known = await this.#shelf.known(key).catch(orNull);
      // Only the newest one stays, and another page may have made it.
      if (known?.directory !== plugged.catalogue?.directory) plugged.catalogue = null;
      await this.#stored(plugged);
      // Tidies before the import and not after it, so that readers of the previous catalogue can finish.
      await this.#shelf.tidy(key);
      const question = {
        address,
        directory,
        savedAt,
        key,
        known,
        mostBytes: m3uSizeLimit(performanceTier),
        isNew: this.#isAskedAgain(plugged),
      };
      built = await work.run('m3uCatalogueJob', question, unplugged.signal);
      log(
        'catalogue:',
        built ? JSON.stringify(built.counts) : 'the former one, as the new one may be cut off',
      );
    } catch (error) {
      const failure = toFailure(error);
      const { code, message } = failure;
      if (code === 'aborted') return null;
      log('unreadable playlist:', code, message);
      plugged.failure = await this.#reportFailure(plugged, failure).catch(() => failure);
      plugged.failedAt = this.#now();
      return null;
    }
    plugged.failure = null;
    plugged.readAt = this.#now();
    if (plugged === this.#plugged) this.#health.succeeded();
    if (!built) return this.#stored(plugged);
    const catalogue = new M3uCatalogue({ directory: built.directory, savedAt }, work);
    if (plugged.catalogue?.hasLiveUrls) await catalogue.loadLiveUrls();
    plugged.catalogue = catalogue;
    return catalogue;
  }
}

/** Whether a playlist that has failed is not asked for again yet. */
function isLeftAlone({ failure, failedAt }: PluggedPlaylist, now: number, isStillTrue: boolean) {
  if (!failure) return false;
  const pauseMs = LASTING_FAILURES.has(failure.code) ? FAILURE_REMEMBERED_MS : LOST_CONNECTION_REMEMBERED_MS;
  return isStillTrue && isYoungerThan(pauseMs, failedAt, now);
}

/** Hashes the address for use as a folder name, because it contains the login. */
async function keyOf(address: string) {
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(address));
  return Array.from(new Uint8Array(hash).subarray(0, 24), (byte) => byte.toString(16).padStart(2, '0')).join(
    '',
  );
}
