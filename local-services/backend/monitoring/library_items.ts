import { trimmedTextOf } from '../../unknown.ts';
import type { Playlist } from '../playlists.ts';
import { M3uList } from '../sources/m3u_list.ts';
import { XtreamServer } from '../sources/xtream_server.ts';

export type LibraryKind = 'channels' | 'movies' | 'series';
/** What a source's list says about one entry. Facts that its format cannot express are undefined. */
export interface LibraryItem {
  kind: LibraryKind;
  name: string;
  category: string;
  hasPoster: boolean;
  hasGuide: boolean;
  archiveDays: number;
  hasPlot?: boolean;
  hasRating?: boolean;
  addedAt?: number;
}

const XTREAM_KINDS = [
  ['channels', 'live'],
  ['movies', 'vod'],
  ['series', 'series'],
] as const;

/** Returns undefined when a list could not be read, because a partial library would look like a shrunken one. */
export async function readLibraryItems(playlist: Playlist): Promise<LibraryItem[] | undefined> {
  return playlist.type === 'M3U' ? readM3u(playlist) : readXtream(playlist);
}

async function readXtream(playlist: Playlist) {
  const server = new XtreamServer(playlist);
  const items: LibraryItem[] = [];
  // One list at a time, because each can take hundreds of megabytes while it is parsed.
  for (const [kind, list] of XTREAM_KINDS) {
    const [rows, categories] = await Promise.all([server.items(list), server.categories(list)]);
    if (!rows || !categories) return undefined;
    const names = new Map(categories.map(({ category_id, category_name }) => [category_id, category_name]));
    for (const row of rows) {
      const added = Number(row.added ?? row.last_modified);
      items.push({
        kind,
        name: String(row.name ?? ''),
        category: names.get(String(row.category_id)) ?? '',
        hasPoster: !!trimmedTextOf(row.stream_icon ?? row.cover),
        hasGuide: !!trimmedTextOf(row.epg_channel_id),
        archiveDays: Number(row.tv_archive) === 1 ? Number(row.tv_archive_duration) || 1 : 0,
        hasPlot: !!trimmedTextOf(row.plot),
        hasRating: Number(row.rating) > 0,
        ...(added > 0 && { addedAt: added * 1000 }),
      });
    }
  }
  return items;
}

async function readM3u(playlist: Playlist) {
  const items: LibraryItem[] = [];
  const isRead = await new M3uList(playlist).readEntries(({ kind, name, info }) => {
    const attribute = (pattern: RegExp) => pattern.exec(info)?.[1] ?? '';
    items.push({
      kind,
      name,
      category: attribute(/\bgroup-title="([^"]*)"/),
      hasPoster: attribute(/\btvg-logo="([^"]*)"/) !== '',
      hasGuide: attribute(/\btvg-id="([^"]*)"/) !== '',
      archiveDays: Number(attribute(/\b(?:catchup-days|tvg-rec|timeshift)="(\d+)"/)),
    });
  });
  return isRead ? items : undefined;
}
