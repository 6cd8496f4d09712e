import { parseJson } from '#core/parse_json.ts';
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { TitleKind } from '#core/titles.ts';
import type { Preferences } from '#platform/platform.ts';

const KEY = 'measured_quality_by_playlist';
const MOST = 3000;

/** The measured quality of films and series, keyed by "movie:12" or "series:7" of the active playlist. */
export class MeasuredQualities {
  /** Ordered from the oldest measurement to the newest. */
  #labels: Map<string, string> | null = null;

  constructor(
    private readonly preferences: Preferences,
    private readonly activePlaylistId: () => string | null | undefined,
  ) {}

  measuredQualityOf(streamKey: string, playlistId = this.activePlaylistId()) {
    return this.#read().get(`${playlistId} ${streamKey}`) ?? null;
  }

  setMeasuredQuality(streamKey: string, label: string, playlistId = this.activePlaylistId()) {
    const labels = this.#read();
    const key = `${playlistId} ${streamKey}`;
    if (!playlistId || labels.get(key) === label) return;
    labels.delete(key);
    labels.set(key, label);
    this.#labels = new Map([...labels].slice(-MOST));
    this.#save();
  }

  /** The numbers of what has been measured in the active playlist. */
  idsOf(kind: TitleKind) {
    const prefix = `${this.activePlaylistId()} ${kind}:`;
    const keys = [...this.#read().keys()].filter((key) => key.startsWith(prefix));
    return keys.map((key) => Number(key.slice(prefix.length)));
  }

  /** Forgets titles of the active playlist, which are then measured again. */
  forget(kind: TitleKind, ids: Iterable<number>) {
    for (const id of ids) this.#read().delete(`${this.activePlaylistId()} ${kind}:${id}`);
    this.#save();
  }

  /** Forgets everything, at sign-out. */
  erase() {
    this.#labels = new Map();
    void this.preferences.remove(KEY).catch(ignoreExpectedFailure);
  }

  #save() {
    const text = JSON.stringify(Object.fromEntries(this.#read()));
    // If the write fails, the quality is measured again later.
    void this.preferences.set(KEY, text).catch(ignoreExpectedFailure);
  }

  #read() {
    this.#labels ??= new Map(readLabels(this.preferences.getText(KEY)));
    return this.#labels;
  }
}

function readLabels(text: string | undefined): [string, string][] {
  return Object.entries(parseJson(text) ?? {}).filter(([, label]) => typeof label === 'string');
}
