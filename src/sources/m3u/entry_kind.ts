import type { M3uEntry } from './m3u_entries.ts';
import { byteOf, isDigit, type TextBytes } from './text_bytes.ts';

export type EntryKind =
  | { kind: 'live' }
  | { kind: 'film' }
  /** When `title` is null, the entry's name serves as the title. */
  | { kind: 'episode'; series: string; season: number; episode: number | null; title: string | null };

const EPISODE_MARK = /(?<![\p{L}\p{N}])s(\d{1,4})\s?[.:x-]?\s?e(?:p\.?\s?)?(\d{1,5})(?!\d)/iu;
/** "2x05". It can mean anything in a name, so it only counts in the folder for series. */
const CROSS_MARK = /(?<![\p{L}\p{N}])(\d{1,2})x(\d{1,3})(?!\d)/iu;
const AT_START = /^[\s\-–—:|._]+/;
const AT_END = /(?<![\s\-–—:|._])[\s\-–—:|._]+$/;
const FILM_EXTENSIONS = new Set(['mkv', 'mp4', 'avi']);

const SMALL_S = byteOf('s');
const CAPITAL_S = byteOf('S');

const LIVE = { kind: 'live' } as const;
const FILM = { kind: 'film' } as const;

/** Playlists mix everything. What an entry is shows in its address and, for episodes, in its name. */
export function entryKind({ name, address }: Pick<M3uEntry, 'name' | 'address'>): EntryKind {
  const marked = mayHaveMark(name) && markedEpisode(name.toString(), EPISODE_MARK);
  if (marked) return marked;
  const { folder, extension } = address;
  if (folder.isSeries) {
    const series = name.toString();
    const unmarked = { kind: 'episode', series, season: 1, episode: null, title: null } as const;
    return markedEpisode(series, CROSS_MARK) ?? unmarked;
  }
  return folder.isMovie || FILM_EXTENSIONS.has(extension) ? FILM : LIVE;
}

/** Looks for an "s" before a digit, so that other names need not be decoded. */
function mayHaveMark(name: TextBytes) {
  for (let at = name.length - 1; at > 0; at--)
    if (isDigit(name.at(at)) && (name.at(at - 1) === CAPITAL_S || name.at(at - 1) === SMALL_S)) return true;
  return false;
}

function markedEpisode(name: string, pattern: RegExp): EntryKind | null {
  const mark = pattern.exec(name);
  if (!mark) return null;
  const before = name.slice(0, mark.index).replace(AT_END, '');
  const behind = name.slice(mark.index + mark[0].length).replace(AT_START, '');
  return {
    kind: 'episode',
    // "S01E02 - The Harbour": what is left names the series.
    series: before || behind || name,
    season: Number(mark[1]),
    episode: Number(mark[2]),
    title: (before && behind) || null,
  };
}
