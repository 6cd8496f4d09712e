import type { SharedLists } from '#host/requests/shared_lists.ts';
import { growingPause, HOUR_MS, isYoungerThan, MINUTE_MS } from '../../durations.ts';
import { type Summary, type TitleId, titleKey } from '../film_data/film_records.ts';
import { type KeepReading, readAnswers } from '../list_readings.ts';
import { type Playlist, readingKey } from '../playlists.ts';
import { openProviderClient } from '../provider_clients/playlist_kinds.ts';
import {
  COUNT_OF,
  type ListedTitle,
  type ListsRead,
  ShorterList,
} from '../provider_clients/provider_client.ts';
import { OwnTitles } from './own_titles.ts';
import type { PlaylistTitles, Version } from './playlist_titles.ts';

const FRESH_MS = 12 * HOUR_MS;
/** Some servers send empty lists to an account that has run out. */
const EMPTY_FRESH_MS = 10 * MINUTE_MS;
/** Doubles with each failure. */
const RETRY_MS = MINUTE_MS;
const LONGEST_RETRY_MS = FRESH_MS;
/** A list that is refused may only be asked for by too many at the moment. */
const REFUSED_MS = 2 * HOUR_MS;
/**
 * A long list that broke off late has cost the provider much, so the next attempt
 * waits this many times as long.
 */
const RETRY_PAUSE = 20;
/** Switching between playlists and profiles is no reason to read a list again. */
const SETTLED_MS = HOUR_MS;
/** A request waits this long for a run. After that it responds that its titles are still being checked. */
const WAIT_MS = 4000;
export const MOST_PLAYLISTS = 4;
const MOST_REPORTS = 20_000;

interface Run {
  status: 'RUNNING' | 'COMPLETED' | 'FAILED';
  titles: PlaylistTitles;
  own: OwnTitles;
  startedAt: number;
  endedAt?: number;
  isOutdated?: boolean;
  /** The lists that the provider refuses and that have never come, and when they were last asked for. */
  refused?: { kinds: readonly ListedTitle['kind'][]; at: number };
}

/**
 * What is known about the titles of one playlist. Its lists are read once for all who need them: the matches,
 * the numbers of entries and the home. Nothing is stored: after a restart the playlist is read again.
 */
export class PlaylistMatching {
  /** As it was when it was last asked for. */
  playlist: Playlist;
  /** When it was first asked for. */
  readonly since = Date.now();
  /** From the last run that completed. */
  #titles: PlaylistTitles | undefined;
  #counts: ListsRead = {};
  /** From the same run, or else from the last one that found anything. */
  #own: OwnTitles | undefined;
  #run: Run | undefined;
  /** How many readings in a row have failed. */
  #failures = 0;
  #reading: Promise<ListsRead> | undefined;
  /**
   * Stream ids that devices found, by the profile that used them and the title. They are all there is for a portal.
   * Another profile may hide what this one sees.
   */
  readonly #reported = new Map<string, string>();

  constructor(
    playlist: Playlist,
    private readonly lists: SharedLists,
    private readonly keepReading: KeepReading,
  ) {
    this.playlist = playlist;
  }

  get titles() {
    return this.#titles;
  }
  get run(): Readonly<Run> | undefined {
    return this.#run;
  }
  get isChecking() {
    return !this.#titles && this.#run?.status === 'RUNNING';
  }
  /** Whether nothing is known of the playlist because its last reading has failed. */
  get hasFailed() {
    return !this.#titles && !this.own?.size && this.#run?.status === 'FAILED';
  }

  /** What the home shows without film data. While the first run lasts, there are more of them with each call. */
  get own() {
    return this.#own ?? this.#run?.own;
  }

  /** Starts a run when one is due, and waits a little for the first one. */
  async prepare() {
    if (isDue(this.#run, this.#failures)) void this.read();
    else void this.#askForRefused();
    if (!this.isChecking) return;
    let timer: NodeJS.Timeout | undefined;
    await Promise.race([
      this.#reading,
      new Promise((resolve) => (timer = setTimeout(resolve, WAIT_MS).unref())),
    ]);
    clearTimeout(timer);
  }

  /**
   * Joins a run that is under way, or else starts one. Returns how many entries each list has that
   * arrived whole. Never rejects.
   */
  read(options?: { isNew: boolean }) {
    this.#reading ??= this.#read(options).finally(() => {
      this.#reading = undefined;
    });
    return this.#reading;
  }

  /** A viewer who asks for the titles does not have to wait until the next reading is due. */
  retry() {
    if (this.#run?.status === 'FAILED') this.#run.isOutdated = true;
  }

  /** The playlist is read again when it is next needed. A failed reading has pauses of its own. */
  markOutdated() {
    const { status, endedAt = Date.now() } = this.#run ?? {};
    if (this.#run && status !== 'FAILED' && !isYoungerThan(SETTLED_MS, endedAt)) this.#run.isOutdated = true;
  }

  report(profileId: string, title: TitleId, streamId: string | undefined) {
    const key = `${profileId} ${titleKey(title)}`;
    if (streamId && this.#reported.size < MOST_REPORTS) this.#reported.set(key, streamId);
    else this.#reported.delete(key);
  }

  versionsOf(title: Summary, profileId: string): Version[] {
    const own = this.#titles?.versionsOf(title) ?? [];
    const streamId = this.#reported.get(`${profileId} ${titleKey(title)}`);
    if (!streamId || own.some((version) => version.streamId)) return own;
    const unnamed = {
      kind: title.kind,
      name: title.title,
      matchType: 'title',
      quality: 'SD',
      qualityScore: 0,
    } as const;
    return [{ ...(own[0] ?? unnamed), streamId }];
  }

  async #read(options?: { isNew: boolean }): Promise<ListsRead> {
    const { playlist } = this;
    const own = new OwnTitles();
    const batches = openProviderClient(playlist, this.lists).titles?.({
      ...options,
      onCategories: (kind, categories) => own.addCategories(kind, categories),
    });
    if (!batches) return {};
    const run: Run = { status: 'RUNNING', titles: own.named, own, startedAt: Date.now() };
    this.#run = run;
    let counts: ListsRead = {};
    let shorter: ShorterList | undefined;
    try {
      let batch = await batches.next();
      for (; !batch.done; batch = await batches.next()) for (const entry of batch.value) own.add(entry);
      counts = batch.value;
    } catch (error) {
      // The status reports it, and the titles of the previous run stay in use.
      if (error instanceof ShorterList) shorter = error;
    }
    await this.keepReading(playlist, shorter ?? counts).catch(() => {}); // the services have closed
    const { answered } = readAnswers(this.#counts, counts);
    const hasAnswered = KINDS.every((kind) => answered.includes(COUNT_OF[kind]));
    // Films that have come before are worth more than a refusal.
    const lost = KINDS.filter((kind) => isLost(this.#counts, counts, kind));
    const isBetter = hasAnswered && lost.length < KINDS.length;
    if (isBetter) {
      const known = { ...counts };
      for (const kind of lost) {
        if (this.#own) await own.addFormer(this.#own, kind);
        known[COUNT_OF[kind]] = Number(this.#counts[COUNT_OF[kind]]);
      }
      [this.#titles, this.#counts] = [run.titles, known];
    }
    if (isBetter || (!this.#titles && run.own.size > 0)) this.#own = run.own;
    run.status = hasAnswered ? 'COMPLETED' : 'FAILED';
    this.#failures = hasAnswered ? 0 : this.#failures + 1;
    run.endedAt = Date.now();
    const kinds = KINDS.filter((kind) => isBetter && counts[COUNT_OF[kind]] === 'refused');
    if (kinds.length > 0) run.refused = { kinds, at: run.endedAt };
    return counts;
  }

  /** Only the refused list is asked for. Once it comes, all are read. */
  async #askForRefused() {
    const run = this.#run;
    if (!run?.refused || isYoungerThan(REFUSED_MS, run.refused.at)) return;
    const { kinds } = run.refused;
    run.refused = { kinds, at: Date.now() };
    const titles = openProviderClient(this.playlist, this.lists).titles?.({ kinds });
    const first = await titles?.next().catch(() => undefined);
    if (!first || first.done) return;
    run.isOutdated = true;
    await titles?.return({});
  }
}

const KINDS = ['movie', 'tv'] as const;
const isLost = (known: ListsRead, found: ListsRead, kind: ListedTitle['kind']) =>
  found[COUNT_OF[kind]] === 'refused' && Number(known[COUNT_OF[kind]]) > 0;

function isDue(run: Run | undefined, failures: number) {
  if (!run) return true;
  const { status, startedAt, endedAt, isOutdated, titles, refused } = run;
  if (!endedAt) return false;
  const firstMs = Math.max(RETRY_MS, RETRY_PAUSE * (endedAt - startedAt));
  const pauseMs =
    status === 'FAILED'
      ? growingPause(failures, firstMs, LONGEST_RETRY_MS)
      : titles.size > 0 || refused
        ? FRESH_MS
        : EMPTY_FRESH_MS;
  return isOutdated || !isYoungerThan(pauseMs, endedAt);
}

/**
 * Whether the film database in use describes the playlist's titles, so that their TMDB ids mean
 * something there. The invented one describes the demo, and the real one everything else. Without a
 * playlist only the real one answers.
 */
export type HasFilmData = (playlist: Playlist | undefined) => boolean;

/** Keeps the matching of the most recently used playlists. */
export class Matchings {
  readonly #known = new Map<string, PlaylistMatching>();

  constructor(
    private readonly lists: SharedLists,
    private readonly keepReading: KeepReading,
  ) {}

  of(playlist: Playlist) {
    // An edited playlist may lead to another catalogue.
    const key = readingKey(playlist);
    const matching = this.#known.get(key) ?? new PlaylistMatching(playlist, this.lists, this.keepReading);
    matching.playlist = playlist;
    this.#known.delete(key);
    this.#known.set(key, matching);
    if (this.#known.size > MOST_PLAYLISTS) this.#known.delete(this.#known.keys().next().value!);
    return matching;
  }
}
