import { movieGroupingKey } from '../../text/grouping_keys.ts';
import { nonEmptyText, type Row } from '../../text/row_values.ts';
import { cleanStreamTitle } from '../../text/stream_titles.ts';
import type { StreamVariant, VodMovie } from './records.ts';
import { firstTextOf, isYes } from './row_facts.ts';
import {
  categoryIdsOf,
  factOf,
  groupTitles,
  highestRatingOf,
  type TitleVersion,
  type TitleVersions,
  tmdbIdOf,
} from './title_versions.ts';

/** One film for each title, with its streams as versions. */
export const groupVodStreams = (rows: readonly Row[]): VodMovie[] =>
  groupTitles(rows, 'stream_id', movieGroupingKey, toMovie);

function toMovie(title: TitleVersions): VodMovie {
  const { rows, versions } = title;
  const { id, rawName, row } = versions[0]!;
  const container = containerOf(row);
  const categoryIds = rows.length > 1 ? categoryIdsOf(title) : [];
  return {
    streamId: id,
    name: cleanStreamTitle(rawName),
    displayName: null,
    logo: factOf(title, logoOf),
    backdropUrl: factOf(title, backdropOf),
    categoryId: nonEmptyText(rows[0]!.category_id),
    categoryIds: categoryIds.length > 1 ? categoryIds : [],
    rating: highestRatingOf(title),
    added: latestOf(rows),
    isAdult: rows.some((one) => isYes(one.is_adult)),
    containerExtension: container === 'mp4' ? null : container,
    tmdbId: tmdbIdOf(title),
    rawName,
    rawNames: versions.map((version) => version.rawName),
    resolutions: versions.map(toVariant),
  };
}

const toVariant = ({ id, row, named }: TitleVersion): StreamVariant => ({
  streamId: id,
  quality: named.quality,
  label: '',
  rank: 0,
  isBackup: named.isBackup,
  containerExtension: containerOf(row),
  qualityKnown: named.qualityKnown,
});

const logoOf = (row: Row) => nonEmptyText(row.stream_icon);
const backdropOf = (row: Row) => firstTextOf(row.backdrop_path);
const containerOf = (row: Row) => nonEmptyText(row.container_extension) ?? 'mp4';

/** Times of providers are texts of one length. */
function latestOf(rows: readonly Row[]) {
  let latest: string | null = null;
  for (const row of rows) {
    const added = nonEmptyText(row.added);
    if (added !== null && (latest === null || added > latest)) latest = added;
  }
  return latest;
}
