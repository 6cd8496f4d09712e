/*
 * Holds the jobs around a stored catalogue: one makes it from a downloaded playlist, the others
 * answer questions from its files. The list readers load all rows of a file, hand them to the
 * grouping code and yield the result once. Lookups by id parse one JSON object and pick a single
 * key. They share no state; what joins them is the folder that each question names.
 */
import { readList } from '../../core/storage/list_file.ts';
import type { JobTools } from '../../core/workers/jobs.ts';
import type { FilePath } from '../../platform/contract.ts';
import type { Row } from '../../text/row_values.ts';
import { buildLiveChannels } from '../catalogue/group_channels.ts';
import { groupVodStreams } from '../catalogue/group_films.ts';
import { groupSeriesList } from '../catalogue/group_series.ts';
import { lightMovieList } from '../catalogue/light_lists.ts';
import { isObject, objectsOf } from '../catalogue/row_facts.ts';
import { buildCatalogue, type CatalogueQuestion } from './build_catalogue.ts';
import { type CatalogueDirectory, catalogueFiles } from './catalogue_files.ts';
import { type DownloadQuestion, m3uDownload } from './download.ts';

interface ListQuestion {
  directory: CatalogueDirectory;
  limit?: number | undefined;
}

/** Downloads a playlist and makes a catalogue of it. When that fails nothing is left. */
export async function m3uCatalogJob(question: CatalogueQuestion & DownloadQuestion, tools: JobTools) {
  const { file, directory } = question;
  try {
    await m3uDownload(question, tools);
    // The `await` matters: without it `finally` would delete the playlist while it is still being
    // read, and `catch` would miss a failed build.
    return await buildCatalogue(question, tools);
  } catch (error) {
    // Also reached when the download fails, so an earlier catalogue in this folder goes too.
    await tools.files.delete(directory);
    throw error;
  } finally {
    await tools.files.delete(file);
  }
}

/**
 * `limit` counts what the grouping returns, not the rows of the file. Without one, `slice` keeps
 * everything.
 */
export async function* readSeriesFile({ directory, limit }: ListQuestion, { files }: JobTools) {
  yield groupSeriesList(await rowsOf(files, catalogueFiles(directory).series)).slice(0, limit);
}

export async function* readMoviesFile({ directory, limit }: ListQuestion, { files }: JobTools) {
  yield groupVodStreams(await rowsOf(files, catalogueFiles(directory).vod)).slice(0, limit);
}

export async function* readLightMoviesFile({ directory }: ListQuestion, { files }: JobTools) {
  yield lightMovieList(await rowsOf(files, catalogueFiles(directory).vod));
}

export async function* readLiveFile({ directory }: ListQuestion, { files }: JobTools) {
  yield buildLiveChannels(await rowsOf(files, catalogueFiles(directory).live));
}

/** Pairs of stream id and address. */
export async function* readLiveUrlsFile({ directory }: ListQuestion, { files }: JobTools) {
  // JSON keys are texts, so ids are turned back into numbers. Pairs with any other key, or an
  // address that is no text, are left out.
  const urls = await objectIn(files, catalogueFiles(directory).liveUrls);
  yield Object.entries(urls).flatMap(([key, address]): [id: number, address: string][] =>
    /^\d+$/.test(key) && typeof address === 'string' ? [[Number(key), address]] : [],
  );
}

export async function readCategoriesFile(
  { directory, kind }: { directory: CatalogueDirectory; kind: 'live' | 'vod' | 'series' },
  { files }: JobTools,
): Promise<Row[]> {
  return objectsOf((await objectIn(files, catalogueFiles(directory).categories))[kind]);
}

/** Of a film or an episode. */
export async function deviceCatalogStreamUrl(
  { directory, id }: { directory: CatalogueDirectory; id: number },
  { files }: JobTools,
) {
  // The writer chose the file by `id % SHARDS`; the path for the whole id has to lead to the same
  // one.
  const address = (await objectIn(files, catalogueFiles(directory).urls(id)))[id];
  return typeof address === 'string' ? address : null;
}

export async function readSeriesInfo(
  { directory, id }: { directory: CatalogueDirectory; id: number },
  { files }: JobTools,
) {
  const info = (await objectIn(files, catalogueFiles(directory).seriesInfo(id)))[id];
  return isObject(info) ? info : null;
}

/**
 * Gathers all batches first, because the callers need the whole list at once.
 */
async function rowsOf(files: JobTools['files'], path: FilePath) {
  const rows: Row[] = [];
  for await (const elements of readList(files, path)) for (const row of objectsOf(elements)) rows.push(row);
  return rows;
}

/**
 * JSON that is no object counts as an empty one, so lookups find nothing. Broken JSON still
 * throws.
 */
async function objectIn(files: JobTools['files'], path: FilePath): Promise<Row> {
  const value: unknown = JSON.parse(new TextDecoder().decode(await files.read(path)));
  return isObject(value) ? value : {};
}
