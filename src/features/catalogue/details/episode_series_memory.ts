import { createLog } from '../../../core/log.ts';
import { toFailure } from '../../../core/services/failure.ts';
import type { PreferencesStore } from '../../../platform/platform.ts';

const KEY = 'episode_version_by_episode_v1';
const MOST_EPISODES = 4000;
const SAVE_AFTER_MS = 2000;
const log = createLog('EpisodeSeriesMemory');

/** Which of the versions of a series an episode was found in. */
export class EpisodeSeriesMemory {
  /** The oldest first. */
  #series: Map<string, number> | null = null;
  #saving: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly preferences: PreferencesStore) {}

  seriesOfEpisode(episodeId: number) {
    return this.#known().get(String(episodeId)) ?? null;
  }

  rememberEpisodeSeries(episodeId: number, seriesId: number) {
    const [key, known] = [String(episodeId), this.#known()];
    if (episodeId <= 0 || seriesId <= 0 || known.get(key) === seriesId) return;
    known.delete(key);
    known.set(key, seriesId);
    for (const oldest of known.keys()) {
      if (known.size <= MOST_EPISODES) break;
      known.delete(oldest);
    }
    this.#saving ??= setTimeout(() => void this.#save(), SAVE_AFTER_MS);
  }

  dispose() {
    if (this.#saving !== undefined) void this.#save();
  }

  #known() {
    this.#series ??= this.#read();
    return this.#series;
  }

  /** A parsed object would have its numbers in order of size, and the oldest would not be known any more. */
  #read() {
    const text = this.preferences.getText(KEY) ?? '';
    const entries = [...text.matchAll(/"(\d+)":\s*(\d+)/g)].map(
      ([, episodeId, seriesId]) => [episodeId!, Number(seriesId)] as const,
    );
    return new Map(entries.slice(-MOST_EPISODES));
  }

  async #save() {
    clearTimeout(this.#saving);
    this.#saving = undefined;
    const text = `{${Array.from(this.#known(), ([id, series]) => `"${id}":${series}`).join(',')}}`;
    await this.preferences.set(KEY, text).catch((error) => log('not saved:', toFailure(error).code));
  }
}
