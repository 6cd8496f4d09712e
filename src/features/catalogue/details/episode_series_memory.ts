import { dropOldest } from '#core/drop_oldest.ts';
import { createLog } from '#core/log.ts';
import { parseJson } from '#core/parse_json.ts';
import { isObject } from '#core/read_values.ts';
import { toFailure } from '#core/services/failure.ts';
import type { Preferences } from '#platform/platform.ts';

const KEY = 'episode_version_by_episode_v1';
const MOST_EPISODES = 4000;
const SAVE_AFTER_MS = 2000;
const log = createLog('EpisodeSeriesMemory');

/** Remembers which version of a series contains an episode. Episode ids are only unique within a playlist. */
export class EpisodeSeriesMemory {
  /** Ordered from the oldest entry to the newest. */
  #series: Map<string, number> | null = null;
  #saving: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly preferences: Preferences) {}

  seriesOfEpisode(playlistId: string, episodeId: number) {
    return this.#known().get(keyOf(playlistId, episodeId)) ?? null;
  }

  rememberEpisodeSeries(playlistId: string, episodeId: number, seriesId: number) {
    const [key, known] = [keyOf(playlistId, episodeId), this.#known()];
    if (episodeId <= 0 || seriesId <= 0 || known.get(key) === seriesId) return;
    known.delete(key);
    known.set(key, seriesId);
    dropOldest(known, MOST_EPISODES);
    this.#saving ??= setTimeout(() => void this.#save(), SAVE_AFTER_MS);
  }

  /** Called at sign-out. */
  async forget() {
    clearTimeout(this.#saving);
    this.#saving = undefined;
    this.#series = new Map();
    await this.preferences.remove(KEY);
  }

  dispose() {
    if (this.#saving !== undefined) void this.#save();
  }

  #known() {
    this.#series ??= this.#read();
    return this.#series;
  }

  #read() {
    // Without a readable value, the map fills up again as episodes are watched.
    const stored = parseJson(this.preferences.getText(KEY));
    const entries = Object.entries(isObject(stored) ? stored : {});
    const usable = entries.filter((entry): entry is [string, number] => Number.isInteger(entry[1]));
    return new Map(usable.slice(-MOST_EPISODES));
  }

  async #save() {
    clearTimeout(this.#saving);
    this.#saving = undefined;
    const text = JSON.stringify(Object.fromEntries(this.#known()));
    await this.preferences.set(KEY, text).catch((error) => log('not saved:', toFailure(error).code));
  }
}

const keyOf = (playlistId: string, episodeId: number) => `${playlistId} ${episodeId}`;
