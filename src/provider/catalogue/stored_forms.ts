/*
 * Converts catalogue records to the JSON in which lists are stored, and reads that JSON, or the
 * backend's, back into records. Each `…FromJson` reader first needs a usable id and returns null
 * without one; it then fills in defaults and hands the nested versions to a reader of their own.
 * The readers also accept what earlier versions wrote, such as joined categories or an "SD" that
 * only meant unknown. `storedForms` ties writer, reader and field order together for each kind, so
 * a field renamed in one direction must be renamed in the other.
 */
import type * as Api from '#api/index.ts';
import { isObject, positiveIntOf, type Row, realOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import type { ItemForm, ItemForms } from '#core/storage/packed_items.ts';
import { categoryIdsOfRow } from '#text/row_values.ts';
import type {
  CatalogueItems,
  ChannelVersion,
  Film,
  FilmVersion,
  LiveChannel,
  Series,
  TitleVersion,
} from './records.ts';

/** The JSON form of catalogue lists, in files and in the backend's responses. */

/** Accepts a number or a decimal string. Anything else is not an id. */
export function readId(value: unknown) {
  const id = wholeNumberOf(value);
  // 0 is a valid id, so callers must compare the result with null and not test whether it is
  // truthy. -3 gives null.
  return id !== null && id >= 0 ? id : null;
}

/** Lists come back exactly as they were stored, so an empty string stays one. */
const storedText = (value: unknown) => (value === '' ? '' : textOf(value));
const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
const isText = (value: unknown) => typeof value === 'string';
/** Our own lists contain strings already, and using them unchanged makes long lists load faster. */
const textsOf = (value: unknown) => {
  const list = listOf(value);
  // An element that is no text becomes an empty string instead of being dropped, because
  // `versionsOf` matches names to versions by position.
  return list.every(isText) ? (list as readonly string[]) : list.map((element) => storedText(element) ?? '');
};

/** Versions without an id are left out. `rawNames` has one name for each element. */
function versionsOf<Version>(
  value: unknown,
  read: (version: Row, rawName?: string) => Version | null,
  rawNames: readonly string[] = [],
) {
  const versions: Version[] = [];
  // `at` counts the skipped elements too, which keeps the names aligned: if the first element has
  // no id, the second still gets `rawNames[1]`.
  for (const [at, element] of listOf(value).entries()) {
    const version = isObject(element) ? read(element, rawNames[at]) : null;
    if (version !== null) versions.push(version);
  }
  return versions;
}

/** A backend may send only the list. */
function categoriesOf({ categoryId, categoryIds }: Api.Unread<Api.Film>) {
  const [first, all] = [storedText(categoryId), textsOf(categoryIds)];
  // Earlier versions stored the categories of one row as "3,9".
  const hasJoined = first?.includes(',') || all.some((id) => id.includes(','));
  const ids = hasJoined ? categoryIdsOfRow({ category_id: first, category_ids: all }) : all;
  // A joined `categoryId` such as "3,9" is no category itself, so the first of the separated ids
  // replaces it. Otherwise the stored one counts, and the first of the list only where it is
  // missing: `['8', '9']` alone gives "8".
  return { categoryId: hasJoined ? ids[0]! : (first ?? ids[0] ?? null), categoryIds: ids };
}

/**
 * Nothing but the start of a word is checked. "Arena SD" and "Arena.480p" match, "1480" does not,
 * and the "p" after 480 does no harm because nothing is asked of what follows.
 */
const SAYS_SD = /(?<![a-z\d])(?:sd|lq|360|480|576)/i;

/** Earlier versions stored "SD" for every unknown quality, and a portal's titles are stored for months. */
const isQualityKnown = (
  { quality, qualityUnknown }: Api.Unread<Api.SeriesVersion>,
  rawName: string | undefined,
) => qualityUnknown !== true && (quality !== 'SD' || !rawName || SAYS_SD.test(rawName));

/**
 * `rawNames` is read ahead of the record because it is needed twice: as a field, and by
 * `seriesVersionFromJson` to judge a stored "SD".
 */
export const seriesFromJson = (object: Api.Unread<Api.Series>): Series | null => {
  const id = readId(object.seriesId);
  const rawNames = textsOf(object.rawNames);
  return id === null
    ? null
    : {
        kind: 'series',
        id,
        name: storedText(object.name) ?? '',
        posterUrl: textOf(object.cover),
        backdropUrl: storedText(object.backdropUrl),
        plot: storedText(object.plot),
        cast: storedText(object.cast),
        director: storedText(object.director),
        genre: storedText(object.genre),
        releaseDate: storedText(object.releaseDate),
        rating: realOf(object.rating),
        ...categoriesOf(object),
        addedAt: storedText(object.lastModified),
        episodeRunTime: storedText(object.episodeRunTime),
        tmdbId: positiveIntOf(object.tmdbId),
        rawName: storedText(object.rawName),
        rawNames,
        versions: versionsOf(object.resolutions, seriesVersionFromJson, rawNames),
      };
};

/**
 * Unlike a series, a film takes its rating only from a real number: "7.5" gives null here and 7.5
 * there. The name falls back to `displayName`, and then to an empty string.
 */
export const filmFromJson = (object: Api.Unread<Api.Film>): Film | null => {
  const id = readId(object.streamId);
  const rawNames = textsOf(object.rawNames);
  return id === null
    ? null
    : {
        kind: 'movie',
        id,
        name: storedText(object.name) ?? storedText(object.displayName) ?? '',
        displayName: storedText(object.displayName),
        posterUrl: textOf(object.logo),
        backdropUrl: storedText(object.backdropUrl),
        ...categoriesOf(object),
        rating: numberOf(object.rating),
        addedAt: storedText(object.added),
        isAdult: object.isAdult === true,
        containerExtension: storedText(object.containerExtension),
        tmdbId: positiveIntOf(object.tmdbId),
        rawName: storedText(object.rawName),
        rawNames,
        versions: versionsOf(object.resolutions, filmVersionFromJson, rawNames),
      };
};

/**
 * Versions are read without raw names, as channels go by the label of each version instead. An
 * unreadable entry in `otherStreamIds` is dropped: the empty array in its place vanishes in
 * `flatMap`.
 */
export const liveChannelFromJson = (object: Api.Unread<Api.Channel | LiveChannel>): LiveChannel | null => {
  const streamId = readId(object.streamId);
  return streamId === null
    ? null
    : {
        streamId,
        name: storedText(object.name) ?? storedText(object.displayName) ?? '',
        displayName: storedText(object.displayName),
        logo: storedText(object.logo),
        ...categoriesOf(object),
        epgChannelId: storedText(object.epgChannelId),
        added: storedText(object.added),
        isAdult: object.isAdult === true,
        versions: versionsOf(object.resolutions, channelVersionFromJson),
        otherStreamIds: listOf(object.otherStreamIds).flatMap((id) => readId(id) ?? []),
        formerNames: textsOf(object.formerNames),
      };
};

/**
 * Parses no text, so that "7.5" is null and 7.5 stays.
 */
const numberOf = (value: unknown) => (typeof value === 'number' ? value : null);

type EarlierCategories = Pick<TitleVersion, 'categoryIds'> & { categoryId: string };

/** Earlier versions stored one, unless it was the title's own. */
function ownCategoriesOf({ categoryId, categoryIds }: Api.Unread<EarlierCategories>) {
  // When neither field was stored the result is false, and spreading false adds nothing. The
  // version then has no `categoryIds` at all, which is different from an empty list.
  const isKnown = categoryId !== undefined || categoryIds !== undefined;
  return isKnown && { categoryIds: categoryIdsOfRow({ category_id: categoryId, category_ids: categoryIds }) };
}

export function seriesVersionFromJson(
  object: Api.Unread<Api.SeriesVersion & EarlierCategories>,
  rawName?: string,
): TitleVersion | null {
  const id = readId(object.seriesId);
  return id === null
    ? null
    : {
        id,
        quality: storedText(object.quality) ?? 'SD',
        isBackup: object.isBackup === true,
        qualityKnown: isQualityKnown(object, rawName),
        ...ownCategoriesOf(object),
      };
}

/**
 * Shared by channels and films. A missing quality becomes "SD", so this result alone cannot tell a
 * real "SD" from an unknown one; both callers deal with that themselves.
 */
export function versionOptionFromJson(object: Api.Unread<Api.StreamVersion>): ChannelVersion | null {
  const streamId = readId(object.streamId);
  return streamId === null
    ? null
    : {
        streamId,
        quality: storedText(object.quality) ?? 'SD',
        label: storedText(object.label) ?? '',
        rank: numberOf(object.rank) ?? 0,
        isBackup: object.isBackup === true,
      };
}

/** The backend leaves out `qualityKnown`. The label then tells whether "SD" is only the default. */
function channelVersionFromJson(
  object: Api.Unread<Api.StreamVersion | ChannelVersion>,
): ChannelVersion | null {
  const version = versionOptionFromJson(object);
  // These flags are copied only where they were stored, so that an absent one stays absent.
  // `hasArchive` keeps an explicit false, whereas `lacksGuide` is kept only when true.
  const { qualityKnown, hasArchive, lacksGuide } = object;
  return (
    version && {
      ...version,
      ...(typeof qualityKnown === 'boolean' && { qualityKnown }),
      ...(typeof hasArchive === 'boolean' && { hasArchive }),
      ...(lacksGuide === true && { lacksGuide }),
    }
  );
}

export function filmVersionFromJson(
  object: Api.Unread<Api.FilmVersion & EarlierCategories>,
  rawName?: string,
): FilmVersion | null {
  const version = versionOptionFromJson(object);
  if (!version) return null;
  // Records of films call the id `id`, while the stored form and channels call it `streamId`.
  const { streamId: id, ...facts } = version;
  return {
    id,
    ...facts,
    containerExtension: storedText(object.containerExtension) ?? 'mp4',
    qualityKnown: isQualityKnown(object, rawName),
    ...ownCategoriesOf(object),
  };
}

/** The stored form has an older name for each of these, and calls the versions `resolutions`. */
const filmToJson = ({ kind: _, id, posterUrl, addedAt, versions, ...film }: Film) => ({
  streamId: id,
  ...film,
  logo: posterUrl,
  added: addedAt,
  resolutions: versions.map((version) => versionToJson('streamId', version)),
});
/**
 * `kind` is taken out because `seriesFromJson` sets it again. The fields that are renamed must not
 * remain in `series`, or they would be stored under both names.
 */
const seriesToJson = ({ kind: _, id, posterUrl, addedAt, versions, ...series }: Series) => ({
  seriesId: id,
  ...series,
  cover: posterUrl,
  lastModified: addedAt,
  resolutions: versions.map((version) => versionToJson('seriesId', version)),
});
/**
 * An unknown quality is not written, only marked. Reading it back gives "SD" with `qualityKnown`
 * false, and the mark spares `isQualityKnown` from judging by the raw name.
 */
const versionToJson = (idName: string, { id, quality, qualityKnown, ...version }: TitleVersion) => ({
  [idName]: id,
  ...version,
  ...(qualityKnown ? { quality } : { qualityUnknown: true }),
});

/** The order of the names in `own` is part of the stored form. */
export const storedForms: ItemForms<CatalogueItems> = {
  movie: {
    toJson: filmToJson,
    fromJson: filmFromJson,
    own: {
      numbers: ['id', 'rating', 'tmdbId'],
      texts: ['name', 'posterUrl', 'backdropUrl', 'addedAt', 'rawName', 'rawNames'],
      versionId: 'id',
    },
  } satisfies ItemForm<Film>,
  series: {
    toJson: seriesToJson,
    fromJson: seriesFromJson,
    own: {
      numbers: ['id', 'rating', 'tmdbId'],
      texts: [
        ...(['name', 'posterUrl', 'backdropUrl', 'plot', 'cast', 'director', 'genre'] as const),
        ...(['releaseDate', 'addedAt', 'episodeRunTime', 'rawName', 'rawNames'] as const),
      ],
      versionId: 'id',
    },
  } satisfies ItemForm<Series>,
  channel: {
    // Channel versions are stored as they are, since their id is already called `streamId`. The
    // three lists are taken out of the rest so that they come last, in this order.
    toJson: ({ versions, otherStreamIds, formerNames, ...channel }) => ({
      ...channel,
      resolutions: versions,
      otherStreamIds,
      formerNames,
    }),
    fromJson: liveChannelFromJson,
    own: {
      numbers: ['streamId', 'otherStreamIds'],
      texts: ['name', 'logo', 'epgChannelId'],
      versionId: 'streamId',
    },
  } satisfies ItemForm<LiveChannel>,
};
