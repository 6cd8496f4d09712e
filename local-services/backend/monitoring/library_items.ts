import type * as Api from '#api/index.ts';
import type { SharedLists } from '#host/requests/shared_lists.ts';
import { isSeparatorName } from '#text/channels/separator_names.ts';
import { categoriesOfGroup } from '#text/m3u/group_categories.ts';
import { plainCapitals } from '#text/plain_letters.ts';
import { categoryIdsOfRow } from '#text/row_values.ts';
import { trimmedTextOf } from '../../unknown.ts';
import type { Playlist } from '../playlists.ts';
import { M3uList } from '../provider_clients/m3u_list.ts';
import { XtreamServer } from '../provider_clients/xtream_server.ts';

export type LibraryKind = 'channels' | 'movies' | 'series';
/** What a provider's list says about one entry. Facts that its format cannot express are undefined. */
export interface LibraryItem {
  kind: LibraryKind;
  /** Whether it is a row such as "##### SPORT #####", which only looks like a channel. */
  isHeading: boolean;
  /** The names of all that list it, the main one first. */
  categories: readonly string[];
  /** Empty when neither the name nor the category states one. */
  quality: string;
  language: string;
  hasPoster: boolean;
  hasGuide: boolean;
  archiveDays: number;
  hasPlot?: boolean;
  hasRating?: boolean;
  addedAt?: number;
}

/** The prefixes by which providers mark a language, or a country that has only one. */
const LANGUAGE_MARKS = new Map(
  Object.entries({
    fr: 'FR VF VFF',
    en: 'EN UK US USA GB',
    es: 'ES MX',
    pt: 'PT BR',
    ar: 'AR',
    de: 'DE AT',
    it: 'IT',
    tr: 'TR',
    nl: 'NL',
    pl: 'PL',
    ru: 'RU',
    ja: 'JP',
    ko: 'KR',
    zh: 'CN',
  }).flatMap(([language, marks]) => marks.split(' ').map((mark) => [mark, language])),
);

const XTREAM_KINDS = [
  ['channels', 'live'],
  ['movies', 'vod'],
  ['series', 'series'],
] as const;

const READERS: Record<
  Api.PlaylistType,
  ((playlist: Playlist, lists: SharedLists) => Promise<LibraryItem[] | undefined>) | undefined
> = {
  M3U: readM3u,
  XTREAM: readXtream,
  // Only the totals of a portal are read.
  MAC_PORTAL: undefined,
};

/**
 * Returns undefined when a list could not be read, because a partial library would look like a shrunken one.
 */
export async function readLibraryItems(
  playlist: Playlist,
  lists: SharedLists,
): Promise<LibraryItem[] | undefined> {
  return READERS[playlist.type]?.(playlist, lists).catch(() => undefined);
}

const languageIn = (text: string) =>
  LANGUAGE_MARKS.get(/^[\s|[(]*([A-Z]{2,3})\s*[-|:•\])]/.exec(text)?.[1] ?? '');
const QUALITIES = [
  ['4K', /\b(4k|uhd)\b/i],
  ['FHD', /\b(fhd|full\s*hd|1080p?)\b/i],
  ['HD', /\b(hd|720p?)\b/i],
  ['SD', /\b(sd|480p?|lq)\b/i],
] as const;
function qualityIn(text: string) {
  const plain = plainCapitals(text);
  return QUALITIES.find(([, pattern]) => pattern.test(plain))?.[0] ?? '';
}

function readMarks(kind: LibraryKind, name: string, categories: readonly string[]) {
  const [main = ''] = categories;
  return {
    kind,
    isHeading: kind === 'channels' && isSeparatorName(name),
    categories: [...new Set(categories)],
    quality: qualityIn(name) || qualityIn(main),
    language: languageIn(main) ?? languageIn(name) ?? 'other',
  };
}

async function readXtream(playlist: Playlist) {
  const server = new XtreamServer(playlist);
  const items: LibraryItem[] = [];
  for (const [kind, list] of XTREAM_KINDS) {
    const categories = (await server.categories(list)) ?? [];
    const names = new Map(categories.map(({ category_id, category_name }) => [category_id, category_name]));
    for await (const rows of server.streamItems(list))
      for (const row of rows) {
        const added = Number(row.added ?? row.last_modified);
        items.push({
          ...readMarks(
            kind,
            String(row.name ?? ''),
            categoryIdsOfRow(row).flatMap((id) => names.get(id) ?? []),
          ),
          hasPoster: !!trimmedTextOf(row.stream_icon ?? row.cover),
          hasGuide: !!trimmedTextOf(row.epg_channel_id),
          archiveDays: Number(row.tv_archive) === 1 ? Number(row.tv_archive_duration) || 1 : 0,
          ...('plot' in row && { hasPlot: !!trimmedTextOf(row.plot) }),
          hasRating: Number(row.rating) > 0,
          ...(added > 0 && { addedAt: added * 1000 }),
        });
      }
  }
  return items;
}

async function readM3u(playlist: Playlist, lists: SharedLists) {
  const list = await new M3uList(playlist, lists).read(
    ({ kind, name, group, logo, guideId, archiveDays }): LibraryItem => ({
      ...readMarks(kind, name, categoriesOfGroup(group)),
      hasPoster: logo !== '',
      hasGuide: guideId !== '',
      archiveDays,
    }),
  );
  return list.kept;
}
