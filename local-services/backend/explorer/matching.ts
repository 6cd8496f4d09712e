import { HOUR_MS } from '../../durations.ts';
import { type Summary, titleKey } from '../film_data/film_records.ts';
import type { Playlist } from '../playlists.ts';
import { openSource } from '../sources/open_source.ts';
import { sourceKey } from '../sources/source.ts';
import { PlaylistTitles, type Version } from './playlist_titles.ts';

const FRESH_MS = 12 * HOUR_MS;
const RETRY_MS = 60_000;
/** A request waits this long for a run. After that it responds that its titles are still being checked. */
const WAIT_MS = 4000;
export const MOST_PLAYLISTS = 4;
const MOST_REPORTS = 20_000;

interface Run {
  status: 'RUNNING' | 'COMPLETED' | 'FAILED';
  titles: PlaylistTitles;
  startedAt: number;
  endedAt?: number;
  isOutdated?: boolean;
}

/** What is known about the titles of one playlist. Nothing is stored: after a restart the playlist is read again. */
export class PlaylistMatching {
  readonly playlist: Playlist;
  readonly #hasFilmData: boolean;
  /** From the last run that completed. */
  #titles: PlaylistTitles | undefined;
  #run: Run | undefined;
  #ended: Promise<void> | undefined;
  /** Stream ids that the viewer's devices found, by title. They are all there is for a portal. */
  readonly #reported = new Map<string, string>();

  constructor(playlist: Playlist, hasFilmData: boolean) {
    this.playlist = playlist;
    this.#hasFilmData = hasFilmData;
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

  /** Starts a run when one is due, and waits a little for the first one. */
  async prepare() {
    const run = this.#run;
    const age = Date.now() - (run?.endedAt ?? Date.now());
    const isDue =
      !run || age > (run.status === 'FAILED' ? RETRY_MS : FRESH_MS) || (run.isOutdated && run.endedAt);
    if (isDue) this.#ended = this.#read();
    if (!this.isChecking) return;
    let timer: NodeJS.Timeout | undefined;
    await Promise.race([
      this.#ended,
      new Promise((resolve) => (timer = setTimeout(resolve, WAIT_MS).unref())),
    ]);
    clearTimeout(timer);
  }

  /** The playlist is read again when it is next needed, so that a mere playlist switch costs the provider nothing. */
  markOutdated() {
    if (this.#run) this.#run.isOutdated = true;
    this.#reported.clear();
  }

  report(key: string, streamId: string | undefined) {
    if (streamId && this.#reported.size < MOST_REPORTS) this.#reported.set(key, streamId);
    else this.#reported.delete(key);
  }

  versionsOf(title: Summary): Version[] {
    const own = this.#titles?.versionsOf(title) ?? [];
    const streamId = this.#reported.get(titleKey(title));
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

  async #read() {
    const batches = openSource(this.playlist).titles?.();
    if (!batches) return;
    const run: Run = { status: 'RUNNING', titles: new PlaylistTitles(), startedAt: Date.now() };
    this.#run = run;
    try {
      for await (const batch of batches)
        for (const entry of batch)
          run.titles.add(this.#hasFilmData ? entry : { ...entry, tmdbId: undefined });
      this.#titles = run.titles;
      run.status = 'COMPLETED';
    } catch {
      // The status reports it, and the titles of the previous run stay in use.
      run.status = 'FAILED';
    }
    run.endedAt = Date.now();
  }
}

/**
 * Whether the film database in use describes the playlist's titles, so that their TMDB ids mean something there. The
 * invented one describes the demo, and the real one everything else. Without a playlist only the real one answers.
 */
export type HasFilmData = (playlist: Playlist | undefined) => boolean;

/** Keeps the matching of the most recently used playlists. */
export class Matchings {
  readonly #known = new Map<string, PlaylistMatching>();
  readonly #hasFilmData: HasFilmData;

  constructor(hasFilmData: HasFilmData) {
    this.#hasFilmData = hasFilmData;
  }

  of(playlist: Playlist) {
    // An edited playlist may lead to another catalogue.
    const key = playlist.id + sourceKey(playlist);
    const matching = this.#known.get(key) ?? new PlaylistMatching(playlist, this.#hasFilmData(playlist));
    this.#known.delete(key);
    this.#known.set(key, matching);
    if (this.#known.size > MOST_PLAYLISTS) this.#known.delete(this.#known.keys().next().value!);
    return matching;
  }
}
