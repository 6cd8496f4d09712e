/*
 * Keeps an audio and a subtitle delay in milliseconds, shows them in the page's view and hands
 * them to the engine in seconds. A stored name joins the kind's prefix, the playlist and a track
 * key, as in `playerAudioDelayMs.home.movie:77`. `TrackDelays` reads and writes these entries for
 * one page, while the functions before it find them by their prefixes, so the form of the names
 * matters to both.
 */
import { ignoreExpectedFailure } from '#core/services/failure.ts';
import type { MovedNumbers } from '#features/catalogue';
import type { Preferences } from '#platform/platform.ts';
import type { PlayerPart } from '../page/player_part.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';

export const DELAYED = ['subtitle', 'audio'] as const;
export type Delayed = (typeof DELAYED)[number];
export const DELAY_STEPS_MS = [-500, -100, 100, 500] as const;
const LONGEST_MS = 30_000;
const OF = {
  audio: { key: 'playerAudioDelayMs.', property: 'audio-delay' },
  subtitle: { key: 'playerSubtitleDelayMs.', property: 'sub-delay' },
} as const;

/** Forgets all delays, at sign-out. */
export function eraseTrackDelays(preferences: Preferences) {
  const prefixes = DELAYED.map((kind) => OF[kind].key);
  const keys = preferences.keys().filter((key) => prefixes.some((prefix) => key.startsWith(prefix)));
  return Promise.all(keys.map((key) => preferences.remove(key)));
}

/** The numbers of the playlist's films that have a delay. */
export function delayedFilms(preferences: Preferences, playlistId: string | null) {
  const prefixes = DELAYED.map((kind) => filmPrefix(kind, playlistId));
  // What follows the prefix is the number: `playerAudioDelayMs.home.movie:77` gives 77 for the
  // playlist "home". A film with both delays appears twice.
  return preferences.keys().flatMap((key) => {
    const prefix = prefixes.find((each) => key.startsWith(each));
    return prefix ? [Number(key.slice(prefix.length))] : [];
  });
}

/** The provider has given films other numbers, and perhaps their former ones to other films. */
export function moveFilmDelays(preferences: Preferences, playlistId: string | null, moved: MovedNumbers) {
  // Reads all delays before the first write, since two films can swap numbers. With 1 → 2 and 2 →
  // 1, writing the first would otherwise replace the second's delay before it was read.
  const delays = DELAYED.flatMap((kind) => {
    const prefix = filmPrefix(kind, playlistId);
    return [...moved].map(([id, now]) => ({ prefix, id, now, delayMs: preferences.getInteger(prefix + id) }));
  });
  // The removals are requested before the new values, or one could delete what was just set under
  // a reused number. A film without a new number loses its delay.
  const writes = delays.flatMap(({ prefix, id, delayMs }) =>
    delayMs ? [preferences.remove(prefix + id)] : [],
  );
  for (const { prefix, now, delayMs } of delays)
    if (now && delayMs) writes.push(preferences.set(prefix + now, delayMs));
  return Promise.all(writes).catch(ignoreExpectedFailure);
}

const filmPrefix = (kind: Delayed, playlistId: string | null) => `${OF[kind].key}${playlistId}.movie:`;

/** Applies the audio and subtitle delays, and remembers them per film and episode of a playlist. */
export class TrackDelays implements PlayerPart {
  /** What the viewer has set before it was known which episode plays. */
  readonly #unsaved = new Set<Delayed>();

  constructor(private readonly page: PlayerScreenState) {}

  episodeKnown() {
    if (this.page.isLive) return;
    for (const kind of DELAYED) {
      const isUnsaved = this.#unsaved.has(kind);
      // A value set too early for saving wins over the stored one, and is saved now.
      const delayMs = isUnsaved ? this.page.view.delaysMs[kind] : this.#load(kind);
      this.#apply(kind, delayMs);
      if (isUnsaved) this.#save(kind, delayMs);
    }
  }

  shift(kind: Delayed, byMs: number) {
    const wanted = this.page.view.delaysMs[kind] + byMs;
    const delayMs = Math.min(LONGEST_MS, Math.max(-LONGEST_MS, wanted));
    this.#apply(kind, delayMs);
    this.#save(kind, delayMs);
  }

  reset() {
    for (const kind of DELAYED) {
      this.#apply(kind, 0);
      this.#save(kind, 0);
    }
  }

  #apply(kind: Delayed, delayMs: number) {
    const { page } = this;
    page.show({ delaysMs: { ...page.view.delaysMs, [kind]: delayMs } });
    page.engine.set(OF[kind].property, (delayMs / 1000).toFixed(3));
  }

  #load(kind: Delayed) {
    const { preferences } = this.page.services.platform;
    // The first key with a value wins. With the keys `movie:77` and `movie:1` and an entry of 200
    // for the latter only, the delay is 200.
    const delays = this.#keysOf(kind).map((key) => preferences.getInteger(key));
    return delays.find((delayMs) => delayMs !== undefined) ?? 0;
  }
  #save(kind: Delayed, delayMs: number) {
    const { preferences } = this.page.services.platform;
    const keys = this.#keysOf(kind);
    // Without keys there is nowhere to write, so the kind is marked for `episodeKnown`.
    if (keys.length > 0) this.#unsaved.delete(kind);
    else this.#unsaved.add(kind);
    // A delay is written under the first key, which `#load` asks first. Zero removes the entries
    // of all keys, because one left under a later key would be loaded again.
    const writes =
      delayMs && keys[0] ? [preferences.set(keys[0], delayMs)] : keys.map((key) => preferences.remove(key));
    void Promise.all(writes).catch(ignoreExpectedFailure);
  }

  #keysOf(kind: Delayed) {
    const { playlistId, trackDelayKeys } = this.page;
    return trackDelayKeys.map((key) => `${OF[kind].key}${playlistId ?? ''}.${key}`);
  }
}
