import { parseJson } from '#core/parse_json.ts';
import { isObject, positiveIntOf, type Row, textOf } from '#core/read_values.ts';
import type { EpisodeNumber, KeptNumber, MovedNumbers } from '#features/catalogue';
import type { Preferences } from '#platform/platform.ts';
import type { Series } from '#provider/catalogue/records.ts';
import { isStillTitle } from '#text/same_title.ts';

/** The latest episode of a series that a viewer has been told of, or that was there when it was first looked for. */
export interface EpisodeNote {
  readonly seriesId: number;
  /** What the provider called the series. Earlier versions have not noted it. */
  readonly name: string | null;
  readonly tmdbId: number | null;
  readonly latest: EpisodeNumber;
  /** The provider's date of the series at that time. */
  readonly date: string;
  /** The provider says itself which season each episode is in. */
  readonly areSeasonsNamed: boolean;
}

/** Of a series that the loaded list lacks, as on a portal, only the number is known. */
export type ListedSeries = Series | Pick<Series, 'id'>;

const keyOf = (playlistId: string, profileId: string | null) =>
  ['new_episode_watch_v2', playlistId, ...(profileId === null ? [] : [profileId])].join(':');

/**
 * Earlier versions had one set of notes for all profiles. Those that are there each get a copy, but none that is made
 * later, which would be told of old episodes.
 */
export async function shareFormerNotes(
  preferences: Pick<Preferences, 'getText' | 'set' | 'remove'>,
  playlistId: string,
  profileIds: readonly string[],
) {
  const former = preferences.getText(keyOf(playlistId, null));
  if (former === undefined || profileIds.length === 0) return;
  const keys = profileIds.map((id) => keyOf(playlistId, id));
  for (const key of keys) if (preferences.getText(key) === undefined) await preferences.set(key, former);
  await preferences.remove(keyOf(playlistId, null));
}

/** What the search for new episodes remembers for one profile and playlist. */
export class EpisodeNotes {
  /** The last search, and the last one that got no answer, in milliseconds since 1970. */
  searchedAt = Number.NaN;
  failedAt = Number.NaN;
  /** Which list on the device was searched last. */
  list: unknown;
  #notes: readonly EpisodeNote[] = [];
  readonly #key: string;

  constructor(
    private readonly preferences: Pick<Preferences, 'getText' | 'set'>,
    playlistId: string,
    profileId: string,
  ) {
    this.#key = keyOf(playlistId, profileId);
    const stored = parseJson(preferences.getText(this.#key));
    if (!isObject(stored)) return;
    this.searchedAt = Date.parse(String(stored._at));
    this.failedAt = Date.parse(String(stored._failed));
    this.list = stored._list;
    this.#notes = Object.values(stored).flatMap((row) => readNote(row) ?? []);
  }

  /** The numbers of all series in the notes, as far as their names are known. */
  get kept(): readonly KeptNumber[] {
    return this.#notes.flatMap(({ seriesId: id, name, tmdbId }) => (name ? [{ id, name, tmdbId }] : []));
  }

  follow(moved: MovedNumbers) {
    this.#notes = this.#notes.flatMap((note) => {
      const seriesId = moved.has(note.seriesId) ? moved.get(note.seriesId)! : note.seriesId;
      return seriesId === null ? [] : [{ ...note, seriesId }];
    });
  }

  /** Null when there is none, or the provider has given the number to another series since. */
  of(series: ListedSeries): EpisodeNote | null {
    const note = this.#notes.find(({ seriesId }) => seriesId === series.id);
    if (!note) return null;
    const { name, tmdbId } = note;
    const noted = { kind: 'series', name: name ?? '', rawName: name, tmdbId };
    return isStillTitle(noted, { kind: 'series', name: '', ...series }) ? note : null;
  }

  put(note: EpisodeNote) {
    this.#notes = [...this.#notes.filter(({ seriesId }) => seriesId !== note.seriesId), note];
  }

  save() {
    const stored: Record<string, unknown> = { _list: this.list };
    if (!Number.isNaN(this.searchedAt)) stored._at = new Date(this.searchedAt);
    if (!Number.isNaN(this.failedAt)) stored._failed = new Date(this.failedAt);
    for (const note of this.#notes) stored[`s${note.seriesId}`] = writeNote(note);
    return this.preferences.set(this.#key, JSON.stringify(stored));
  }
}

const writeNote = ({ seriesId, name, tmdbId, latest, date, areSeasonsNamed }: EpisodeNote) => ({
  lm: date,
  s: latest.season,
  e: latest.episodeNum,
  t: tmdbId ?? undefined,
  sid: seriesId,
  n: name ?? undefined,
  named: areSeasonsNamed || undefined,
});

function readNote(row: unknown): EpisodeNote | null {
  const { lm, s, e, t, sid, n, named }: Row = isObject(row) ? row : {};
  if (typeof sid !== 'number') return null;
  return {
    seriesId: sid,
    name: textOf(n),
    tmdbId: positiveIntOf(t),
    latest: { season: Number(s), episodeNum: Number(e) },
    date: textOf(lm) ?? '',
    areSeasonsNamed: named === true,
  };
}
