import { parseJson } from '#core/parse_json.ts';
import type { WantedStream } from '#core/titles.ts';
import type { FileFacts } from '#platform/contract.ts';
import { type DownloadEntry, expiryFrom, isDownloadEntry } from './download_entry.ts';

/** The note is not encrypted, so it never contains the address, which holds the provider's password. */
const NOTED = [
  'id',
  'owner',
  'isShared',
  'playlistId',
  'kind',
  'contentId',
  'tmdbId',
  'year',
  'seriesId',
  'seasonNumber',
  'episodeNumber',
  'title',
  'versionName',
  'stream',
  'item',
  'containerExtension',
  'fileName',
  'createdAt',
  'expiresAt',
  'lastPositionSeconds',
] satisfies (keyof DownloadEntry | keyof WantedStream)[];

/** What lies beside a film, so that its owner finds it again when the box with the records is lost. */
export const filmNoteOf = (entry: DownloadEntry) => JSON.stringify(entry, NOTED);

/** The entry of a finished film, or null when the note is damaged. */
export function readFilmNote(text: string, { bytes, modifiedAt }: FileFacts): DownloadEntry | null {
  const noted = parseJson(text) as Partial<DownloadEntry> | null;
  const entry = {
    ...noted,
    status: 'completed',
    receivedBytes: bytes,
    totalBytes: bytes,
    expiresAt: noted?.expiresAt ?? expiryFrom(modifiedAt),
    lastPositionSeconds: noted?.lastPositionSeconds ?? null,
    error: null,
    streamUrl: '',
    userAgent: '',
  };
  return isDownloadEntry(entry) && typeof entry.owner === 'string' ? entry : null;
}
