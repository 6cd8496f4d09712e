import { type Row, textOf } from '#core/read_values.ts';
import { ownMarks } from '#text/namesakes.ts';
import type { NamedVersion } from '#text/quality_labels.ts';
import { categoryIdsOfRow, readTmdbId } from '#text/row_values.ts';
import {
  groupingKey,
  qualifierOf,
  readFilmName,
  readTitleName,
  shownName,
  type TitleName,
  withOwnMark,
} from '#text/title_names.ts';
import { TitleRows } from '#text/title_rows.ts';
import type { Film, FilmVersion } from './records.ts';
import { catalogueIdOfRow, firstTextOf, isYes, ratingOf } from './row_facts.ts';
import {
  bestFirst,
  factOf,
  firstFactOf,
  highestRatingOf,
  joinCategories,
  ownCategories,
  type TitleVersions,
} from './title_versions.ts';

/** Groups a list's streams into one film per title, with the streams as its versions. */
export class FilmGrouping {
  readonly #streams: FilmStream[] = [];
  readonly #rows = new TitleRows('movie', (place) => this.#streams[place]!.key);

  /** A row that names no stream is left out. */
  add(row: Row) {
    const id = catalogueIdOfRow(row.stream_id);
    if (id === null) return;
    const rawName = textOf(row.name) ?? '';
    const name = readFilmName(rawName);
    const stream = new FilmStream(id, rawName, name, row);
    this.#streams.push(stream);
    this.#rows.add(stream.key);
  }

  /**
   * Makes a film only when the caller takes it, so that a worker which passes them
   * on never holds all of them.
   */
  *items(): Generator<Film, void> {
    const streamAt = (place: number) => this.#streams[place]!;
    const titles = this.#rows
      .titles(streamAt)
      .map((title) => (typeof title === 'number' ? streamAt(title) : versionsOf(title.map(streamAt))));
    const bestOf = (place: number) => {
      const title = titles[place]!;
      return title instanceof FilmStream ? title : title.versions[0]!;
    };
    const marks = ownMarks(
      titles.length,
      (place) => bestOf(place).name,
      (place) => readTitleName(bestOf(place).rawName),
    );
    for (const [place, title] of titles.entries()) {
      const film = title instanceof FilmStream ? filmOfOne(title) : filmOfMany(title);
      const mark = marks.get(place);
      yield mark === undefined ? film : { ...film, name: withOwnMark(film.name, mark) };
    }
  }
}

const versionsOf = (listed: readonly FilmStream[]): TitleVersions<FilmStream> => ({
  listed,
  versions: bestFirst(listed, (stream) => stream),
});

/** The part of a row kept until all are read. Building a film per row takes 30 ms longer for 100,000 rows. */
class FilmStream implements NamedVersion {
  readonly key: string;
  readonly name: string;
  readonly quality: string;
  readonly qualityKnown: boolean;
  readonly isBackup: boolean;
  readonly year: number | null;
  readonly qualifier: string | null;
  readonly containerExtension: string;
  readonly posterUrl: string | null;
  readonly backdropUrl: string | null;
  readonly categoryIds: readonly string[];
  readonly rating: number | null;
  readonly addedAt: string | null;
  readonly isAdult: boolean;
  readonly tmdbId: number | null;

  constructor(
    readonly id: number,
    readonly rawName: string,
    name: TitleName,
    row: Row,
  ) {
    this.key = groupingKey(name);
    this.name = shownName(name);
    this.quality = name.quality ?? 'SD';
    this.qualityKnown = name.quality !== null;
    this.isBackup = name.isBackup;
    this.year = name.year;
    this.qualifier = qualifierOf(name);
    this.containerExtension = textOf(row.container_extension) ?? 'mp4';
    this.posterUrl = textOf(row.stream_icon);
    this.backdropUrl = firstTextOf(row.backdrop_path);
    this.categoryIds = categoryIdsOfRow(row);
    this.rating = ratingOf(row) || null;
    this.addedAt = textOf(row.added);
    this.isAdult = isYes(row.is_adult);
    this.tmdbId = readTmdbId(row);
  }
}

const filmOfOne = (stream: FilmStream) =>
  filmOf(stream, stream, stream.categoryIds, [stream.rawName], [versionOf(stream)]);

function filmOfMany(title: TitleVersions<FilmStream>) {
  const { listed, versions } = title;
  const facts = {
    posterUrl: factOf(title, ({ posterUrl }) => posterUrl),
    backdropUrl: factOf(title, ({ backdropUrl }) => backdropUrl),
    rating: highestRatingOf(listed),
    // Providers' timestamps all have the same length, so they can be compared as strings.
    addedAt: listed.reduce<string | null>(
      (latest, { addedAt }) => (latest === null || (addedAt !== null && addedAt > latest) ? addedAt : latest),
      null,
    ),
    isAdult: listed.some(({ isAdult }) => isAdult),
    tmdbId: firstFactOf(listed, ({ tmdbId }) => tmdbId),
  };
  const categoryIds = joinCategories(listed);
  const ownOf = ownCategories(title, categoryIds);
  return filmOf(
    versions[0]!,
    facts,
    categoryIds,
    versions.map(({ rawName }) => rawName),
    versions.map((version) => versionOf(version, ownOf(version))),
  );
}

const NO_FURTHER_CATEGORIES: readonly string[] = [];

const filmOf = (
  best: FilmStream,
  facts: Pick<Film, 'posterUrl' | 'backdropUrl' | 'rating' | 'addedAt' | 'isAdult' | 'tmdbId'>,
  categoryIds: readonly string[],
  rawNames: readonly string[],
  versions: readonly FilmVersion[],
): Film => ({
  kind: 'movie',
  id: best.id,
  name: best.name,
  displayName: null,
  posterUrl: facts.posterUrl,
  backdropUrl: facts.backdropUrl,
  categoryId: categoryIds[0] ?? null,
  categoryIds: categoryIds.length > 1 ? categoryIds : NO_FURTHER_CATEGORIES,
  rating: facts.rating,
  addedAt: facts.addedAt,
  isAdult: facts.isAdult,
  containerExtension: best.containerExtension === 'mp4' ? null : best.containerExtension,
  tmdbId: facts.tmdbId,
  rawName: best.rawName,
  rawNames,
  versions,
});

function versionOf(
  { id, containerExtension, quality, isBackup, qualityKnown }: FilmStream,
  categoryIds?: readonly string[],
): FilmVersion {
  const version = { id, quality, label: '', rank: 0, isBackup, containerExtension, qualityKnown };
  return categoryIds ? { ...version, categoryIds } : version;
}
