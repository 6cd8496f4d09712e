import {
  type EpisodeMark,
  findClearEpisodeMark,
  findEpisodeMark,
  splitEpisodeNumber,
} from '../episode_names.ts';
import { comparableWords } from '../plain_letters.ts';
import type { M3uEntry } from './m3u_entries.ts';
import { byteOf, isDigit, TextBytes } from './text_bytes.ts';

export interface EpisodeEntry {
  kind: 'episode';
  series: string;
  season: number;
  episode: number | null;
  /** When it is null, the entry's name serves as the title. */
  title: string | null;
  /** What the entry is if others of its group have the same name except for the number at its end. */
  numbered?: { series: string; episode: number } | null;
}
export type EntryKind = { kind: 'live' } | { kind: 'film' } | EpisodeEntry;

const AT_START = /^[\s\-–—:|._)\]]+/;
const AT_END = /(?<![\s\-–—:|._([])[\s\-–—:|._([]+$/;
/** "S.W.A.T." keeps its last full stop. */
const ACRONYM = /(?:^|[\s.])\p{L}$/u;
const FILM_EXTENSIONS = new Set(['mkv', 'mp4', 'avi']);
const CHANNEL_EXTENSIONS = new Set(['ts', 'm3u8']);
const EQUALS = byteOf('=');
const TYPE = 'tvg-type=';
const FILM_TYPE = TextBytes.of(`${TYPE}"movie"`);

/** "S01E02", "T01E02" */
const SEASON_LETTERS = new Set(['s', 'S', 't', 'T'].map(byteOf));
/** Parts of the words for a season. */
const LATIN_WORDS = ['aison', 'eason', 'emp', 'affel', 'agione', 'ezon', 'eizoen'];
const SEASON_WORDS = [
  ...LATIN_WORDS,
  ...LATIN_WORDS.map((word) => word.toUpperCase()),
  ...['сезон', 'موسم'],
].map(TextBytes.of);
/** By a byte whether one of them begins with it. */
const BEGINS_WORD = new Uint8Array(256);
for (const word of SEASON_WORDS) BEGINS_WORD[word.at(0)] = 1;

const LIVE = { kind: 'live' } as const;
const FILM = { kind: 'film' } as const;

/** Playlists mix everything. What an entry is shows in its address and, for episodes, in its name. */
export function entryKind({ name, group, address, facts }: M3uEntry): EntryKind {
  const { folder, extension } = address;
  const clear = mayHaveMark(name) ? findClearEpisodeMark(name.toString()) : null;
  if (clear) return markedEpisode(name.toString(), group, clear);
  if (folder.kind === 'series') {
    const series = name.toString();
    const mark = findEpisodeMark(series);
    if (mark) return markedEpisode(series, group, mark);
    const numbered = splitEpisodeNumber(series);
    return { kind: 'episode', series, season: 1, episode: null, title: null, numbered };
  }
  if (folder.kind !== 'movie' && !FILM_EXTENSIONS.has(extension)) {
    const saysNothing = folder.kind === null && !CHANNEL_EXTENSIONS.has(extension);
    if (!saysNothing || !isCalledFilm(facts)) return LIVE;
  }
  return name.length > 0 && isDigit(name.at(0)) ? (episodeOfGroup(name.toString(), group) ?? FILM) : FILM;
}

function isCalledFilm(facts: TextBytes) {
  for (let at = facts.indexOf(EQUALS); at >= 0; at = facts.indexOf(EQUALS, at + 1))
    if (facts.hasAt(at + 1 - TYPE.length, FILM_TYPE)) return true;
  return false;
}

/** "01 Chico Bento" in the group "Chico Bento" */
function episodeOfGroup(name: string, group: string): EpisodeEntry | null {
  const [, number, series] = /^(\d{1,4})[\s.–-]+(\S.*)$/.exec(name) ?? [];
  if (!series || comparableWords(series) !== comparableWords(group)) return null;
  return { kind: 'episode', series, season: 1, episode: Number(number), title: null };
}

/**
 * Looks for an "s" or a "t" before a digit and for the words for a season, so that other
 * names need not be decoded.
 */
function mayHaveMark(name: TextBytes) {
  for (let at = name.length - 1; at > 0; at--) {
    const byte = name.at(at);
    if (isDigit(byte) && SEASON_LETTERS.has(name.at(at - 1))) return true;
    if (BEGINS_WORD[byte] && SEASON_WORDS.some((word) => name.hasAt(at, word))) return true;
  }
  return false;
}

function markedEpisode(
  name: string,
  group: string,
  { season, episode, start, end }: EpisodeMark,
): EpisodeEntry {
  const trimmed = name.slice(0, start).replace(AT_END, '');
  const before = ACRONYM.test(trimmed) && name[trimmed.length] === '.' ? `${trimmed}.` : trimmed;
  const behind = name.slice(end).replace(AT_START, '');
  return {
    kind: 'episode',
    // "S01E02 - The Harbour": what is left names the series. "S01E02" alone is of the
    // series that the group names.
    series: before || behind || group || name,
    season: season ?? 1,
    episode,
    title: (before && behind) || null,
  };
}
