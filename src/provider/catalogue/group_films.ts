import { type Row, textOf } from '#core/read_values.ts';
import { tellNamesakesApart } from '#text/namesakes.ts';
import { type NamedVersion, namedVersionOf } from '#text/quality_labels.ts';
import { readTmdbId } from '#text/row_values.ts';
import { groupingKey, qualifierOf, readTitleName, shownName, type TitleName } from '#text/title_names.ts';
import { TitleRows } from '#text/title_rows.ts';
import type { Film, FilmVersion } from './records.ts';
import { catalogueIdOfRow, firstTextOf, isYes, ratingOf } from './row_facts.ts';
import { bestFirst, categoryIdsOf, factOf, firstFactOf, highestRatingOf } from './title_versions.ts';

/** Groups a list's streams into one film per title, with the streams as its versions. */
export class FilmGrouping {
  readonly #streams: FilmStream[] = [];
  readonly #rows = new TitleRows((place) => this.#streams[place]!.key);

  /** A row that names no stream is left out. */
  add(row: Row) {
    const streamId = catalogueIdOfRow(row.stream_id);
    if (streamId === null) return;
    const rawName = textOf(row.name) ?? '';
    const name = readTitleName(rawName);
    const stream = new FilmStream(streamId, rawName, name, row);
    this.#streams.push(stream);
    this.#rows.add(stream.key);
  }

  items(): Film[] {
    const streamAt = (place: number) => this.#streams[place]!;
    const films = this.#rows
      .titles(streamAt)
      .map((title) =>
        typeof title === 'number' ? filmOfOne(streamAt(title)) : filmOfMany(title.map(streamAt)),
      );
    return tellNamesakesApart(films, ({ rawName }) => readTitleName(rawName ?? ''));
  }
}

/** The part of a row kept until all are read. Building a film per row takes 30 ms longer for 100,000 rows. */
class FilmStream {
  readonly key: string;
  readonly name: string;
  readonly version: NamedVersion;
  readonly year: number | null;
  readonly qualifier: string | null;
  readonly containerExtension: string;
  readonly logo: string | null;
  readonly backdropUrl: string | null;
  readonly categoryId: string | null;
  readonly rating: number | null;
  readonly added: string | null;
  readonly isAdult: boolean;
  readonly tmdbId: number | null;

  constructor(
    readonly streamId: number,
    readonly rawName: string,
    name: TitleName,
    row: Row,
  ) {
    this.key = groupingKey(name);
    this.name = shownName(name);
    this.version = namedVersionOf(name);
    this.year = name.year;
    this.qualifier = qualifierOf(name);
    this.containerExtension = textOf(row.container_extension) ?? 'mp4';
    this.logo = textOf(row.stream_icon);
    this.backdropUrl = firstTextOf(row.backdrop_path);
    this.categoryId = textOf(row.category_id);
    this.rating = ratingOf(row) || null;
    this.added = textOf(row.added);
    this.isAdult = isYes(row.is_adult);
    this.tmdbId = readTmdbId(row);
  }
}

const NO_FURTHER_CATEGORIES: readonly string[] = [];

const filmOfOne = (stream: FilmStream) =>
  filmOf(stream, stream, NO_FURTHER_CATEGORIES, [stream.rawName], [versionOf(stream, stream.categoryId)]);

function filmOfMany(listed: readonly FilmStream[]) {
  const versions = bestFirst(
    listed,
    ({ streamId }) => streamId,
    ({ version }) => version,
  );
  const title = { listed, versions };
  const facts = {
    logo: factOf(title, ({ logo }) => logo),
    backdropUrl: factOf(title, ({ backdropUrl }) => backdropUrl),
    categoryId: listed[0]!.categoryId,
    rating: highestRatingOf(listed),
    // Providers' timestamps all have the same length, so they can be compared as strings.
    added: listed.reduce<string | null>(
      (latest, { added }) => (latest === null || (added !== null && added > latest) ? added : latest),
      null,
    ),
    isAdult: listed.some(({ isAdult }) => isAdult),
    tmdbId: firstFactOf(listed, ({ tmdbId }) => tmdbId),
  };
  const categoryIds = categoryIdsOf(listed);
  return filmOf(
    versions[0]!,
    facts,
    categoryIds.length > 1 ? categoryIds : NO_FURTHER_CATEGORIES,
    versions.map(({ rawName }) => rawName),
    versions.map((version) => versionOf(version, facts.categoryId)),
  );
}

const filmOf = (
  best: FilmStream,
  facts: Pick<Film, 'logo' | 'backdropUrl' | 'categoryId' | 'rating' | 'added' | 'isAdult' | 'tmdbId'>,
  categoryIds: readonly string[],
  rawNames: readonly string[],
  versions: readonly FilmVersion[],
): Film => ({
  streamId: best.streamId,
  name: best.name,
  displayName: null,
  logo: facts.logo,
  backdropUrl: facts.backdropUrl,
  categoryId: facts.categoryId,
  categoryIds,
  rating: facts.rating,
  added: facts.added,
  isAdult: facts.isAdult,
  containerExtension: best.containerExtension === 'mp4' ? null : best.containerExtension,
  tmdbId: facts.tmdbId,
  rawName: best.rawName,
  rawNames,
  versions,
});

function versionOf(
  { streamId, containerExtension, version: named, categoryId }: FilmStream,
  filmCategoryId: string | null,
): FilmVersion {
  const { quality, isBackup, qualityKnown } = named;
  const version = { streamId, quality, label: '', rank: 0, isBackup, containerExtension, qualityKnown };
  return categoryId === null || categoryId === filmCategoryId ? version : { ...version, categoryId };
}
