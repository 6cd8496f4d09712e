import { isObject, objectsOf, type Row } from '#core/read_values.ts';
import type { CatalogueKind } from '#core/storage/catalogue_keys.ts';
import { DamagedList, listElements, readList } from '#core/storage/list_file.ts';
import type { JobTools } from '#core/workers/jobs.ts';
import { Failure, type FilePath } from '#platform/contract.ts';
import { shorterSize } from '#text/provider_answer.ts';
import { seasonEpisodeEntries } from '#text/season_rows.ts';
import { type GroupingOptions, RowGrouping } from '../catalogue/group_rows.ts';
import type { CategoryRow } from '../catalogue/rows.ts';
import { sendItems } from '../catalogue/send_items.ts';
import { type BuildRequest, buildCatalogue, type KnownPlaylist, ShorterPlaylist } from './build_catalogue.ts';
import { type CatalogueDirectory, catalogueFiles, SHARDS, secondPassOf } from './catalogue_files.ts';
import { m3uDownload } from './download.ts';
import { followFile } from './follow_file.ts';

export interface CatalogueRequest extends BuildRequest {
  address: string;
  /** A longer playlist is refused. */
  mostBytes: number;
  /** Whether it has to be another one than the last. */
  isNew?: boolean;
}
interface ItemRequest {
  directory: CatalogueDirectory;
  id: number;
}

/**
 * Downloads a playlist and makes a catalogue of it. When that fails nothing is left. One that is much shorter
 * than the known one is downloaded once more. Returns null when that fails, because many providers send their
 * list only once a minute: the known one stays until the next refresh.
 */
export async function m3uCatalogueJob(question: CatalogueRequest, tools: JobTools) {
  const { known } = question;
  try {
    // A copy of the shorter answer would confirm itself.
    return await readPlaylist({ ...question, isNew: question.isNew || !!known?.shorter }, tools);
  } catch (error) {
    if (!(known && error instanceof ShorterPlaylist)) throw error;
    const shorter = await keepSize(known, error, question.savedAt, tools);
    // In a folder of its own, because others may be reading the first answer already.
    const directory: CatalogueDirectory = `${question.directory}-again`;
    try {
      return await readPlaylist({ ...question, isNew: true, directory, known: { ...known, shorter } }, tools);
    } catch (again) {
      if (tools.signal.aborted) throw again;
      if (!(again instanceof ShorterPlaylist)) return null;
      await keepSize({ ...known, shorter }, again, question.savedAt, tools);
      throw again;
    }
  }
}

async function keepSize(
  { directory, shorter }: KnownPlaylist,
  { size }: ShorterPlaylist,
  now: number,
  { files }: JobTools,
) {
  const kept = shorterSize(size, shorter, now);
  await files.write(catalogueFiles(directory).shorter, new TextEncoder().encode(JSON.stringify(kept)));
  return kept;
}

async function readPlaylist(question: CatalogueRequest, tools: JobTools) {
  const { address, directory, mostBytes, isNew } = question;
  try {
    const built = await buildCatalogue(question, tools, (isAgain) =>
      // The host keeps a list for some minutes.
      m3uDownload(address, { list: isNew && !isAgain ? 'new' : 'shared', mostBytes }, tools),
    );
    if (tools.signal.aborted) throw new Failure('aborted');
    return built;
  } catch (error) {
    for (const pass of [directory, secondPassOf(directory)]) await tools.files.delete(pass);
    throw error;
  }
}

const ROW_FILES = { movie: 'vod', series: 'series', channel: 'live' } as const satisfies Record<
  CatalogueKind,
  string
>;

export interface M3uListRequest extends GroupingOptions {
  directory: CatalogueDirectory;
  kind: CatalogueKind;
  /** Where the items are to be stored, too. */
  path?: FilePath | null;
  /** Whether another job is still writing the catalogue. */
  isGrowing?: boolean;
}

/** Yields the items, and returns the path where they were stored. */
export async function* readM3uList(
  { directory, kind, path = null, isGrowing = false, ...options }: M3uListRequest,
  { files, signal }: JobTools,
) {
  const grouping = new RowGrouping(kind, options);
  const file = catalogueFiles(directory)[ROW_FILES[kind]];
  const list = isGrowing
    ? listElements(followFile(directory, file, { files, signal }))
    : readList(files, file);
  try {
    for await (const rows of list) grouping.add(rows);
  } catch (error) {
    throw error instanceof DamagedList ? damaged() : error;
  }
  return yield* sendItems(kind, grouping.items(), path, { files, signal });
}

export async function readM3uCategories(
  { directory, kind }: { directory: CatalogueDirectory; kind: CatalogueKind },
  { files }: JobTools,
) {
  const categories = await readObject(files, catalogueFiles(directory).categories);
  return objectsOf(categories[ROW_FILES[kind]]) as CategoryRow[];
}

/** Yields pairs of stream id and address. */
export async function* readM3uLiveUrls(
  { directory }: { directory: CatalogueDirectory },
  { files }: JobTools,
) {
  const urls = await readObject(files, catalogueFiles(directory).liveUrls);
  yield Object.entries(urls).map(([id, address]): [id: number, address: string] => [
    Number(id),
    String(address),
  ]);
}

/** Returns the address of a film or an episode. */
export async function readM3uStreamUrl({ directory, id }: ItemRequest, { files }: JobTools) {
  const address = (await readObject(files, catalogueFiles(directory).urls(id)))[id];
  return typeof address === 'string' ? address : null;
}

export async function readM3uSeriesInfo({ directory, id }: ItemRequest, { files }: JobTools) {
  const info = (await readObject(files, catalogueFiles(directory).seriesInfo(id)))[id];
  return isObject(info) ? info : null;
}

/** Looks through the episodes of all series, which takes up to a second. */
export async function readM3uSeriesOfEpisode({ directory, id }: ItemRequest, { files, signal }: JobTools) {
  const own = new TextEncoder().encode(`{"id":"${id}"`);
  for (let shard = 0; shard < SHARDS && !signal.aborted; shard++) {
    const path = catalogueFiles(directory).seriesInfo(shard);
    if (!includesBytes(await files.read(path), own)) continue;
    const isOwn = (episode: unknown) => isObject(episode) && episode.id === String(id);
    for (const [seriesId, info] of Object.entries(await readObject(files, path)))
      for (const [, episode] of seasonEpisodeEntries(isObject(info) && info.episodes))
        if (isOwn(episode)) return Number(seriesId);
  }
  return null;
}

function includesBytes(bytes: Uint8Array, part: Uint8Array) {
  for (let at = bytes.indexOf(part[0]!); at >= 0; at = bytes.indexOf(part[0]!, at + 1))
    if (part.every((byte, place) => bytes[at + place] === byte)) return true;
  return false;
}

async function readObject(files: JobTools['files'], path: FilePath): Promise<Row> {
  const text = new TextDecoder().decode(await files.read(path));
  try {
    const value: unknown = JSON.parse(text);
    return isObject(value) ? value : {};
  } catch {
    throw damaged();
  }
}

const damaged = () => new Failure('format', 'a file of the catalogue is damaged');
