import type { M3uEntry } from './m3u_entries.ts';

export type EntryKind =
  | { kind: 'live' }
  | { kind: 'film' }
  | { kind: 'episode'; series: string; season: number; episode: number | null; title: string };

const EPISODE_MARK = /(?<![\p{L}\p{N}])s(\d{1,4})\s?[.:x-]?\s?e(?:p\.?\s?)?(\d{1,5})(?!\d)/iu;
const AT_START = /^[\s\-–—:|._]+/;
const AT_END = /(?<![\s\-–—:|._])[\s\-–—:|._]+$/;
const FILM_EXTENSIONS = new Set(['mkv', 'mp4', 'avi']);

const LIVE = { kind: 'live' } as const;
const FILM = { kind: 'film' } as const;

/** Playlists mix everything. What an entry is shows in its address and, for episodes, in its name. */
export function entryKind({ name, address }: Pick<M3uEntry, 'name' | 'address'>): EntryKind {
  // The short pattern first: the whole one takes longer than all else here.
  const mark = /s\d/i.test(name) ? EPISODE_MARK.exec(name) : null;
  if (mark) {
    const before = name.slice(0, mark.index).replace(AT_END, '');
    const behind = name.slice(mark.index + mark[0].length).replace(AT_START, '');
    return {
      kind: 'episode',
      // "S01E02 - The Harbour": what is left names the series.
      series: before || behind || name,
      season: Number(mark[1]),
      episode: Number(mark[2]),
      title: (before && behind) || name,
    };
  }
  const { folder, extension } = address;
  if (folder.isSeries) return { kind: 'episode', series: name, season: 1, episode: null, title: name };
  return folder.isMovie || FILM_EXTENSIONS.has(extension) ? FILM : LIVE;
}
