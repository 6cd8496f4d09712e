import type * as Api from '#api/index.ts';
import { isObject, type Row, realOf, textOf, wholeNumberOf } from '#core/read_values.ts';
import type { ItemForm, ItemForms } from '#core/storage/packed_items.ts';
import { categoryIdsOfRow } from '#text/row_values.ts';
import type {
  CatalogueItems,
  ChannelVersion,
  Film,
  FilmVersion,
  LiveChannel,
  Series,
  SeriesVersion,
} from './records.ts';

/** The JSON form of catalogue lists, in files and in the backend's responses. */

/** Accepts a number or a decimal string. Anything else is not an id. */
export function readId(value: unknown) {
  const id = wholeNumberOf(value);
  return id !== null && id >= 0 ? id : null;
}

/** Lists come back exactly as they were stored, so an empty string stays one. */
const storedText = (value: unknown) => (value === '' ? '' : textOf(value));
const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
const isText = (value: unknown) => typeof value === 'string';
/** Our own lists contain strings already, and using them unchanged makes long lists load faster. */
const textsOf = (value: unknown) => {
  const list = listOf(value);
  return list.every(isText) ? (list as readonly string[]) : list.map((element) => storedText(element) ?? '');
};

/** Versions without an id are left out. `rawNames` has one name for each element. */
function versionsOf<Version>(
  value: unknown,
  read: (version: Row, rawName?: string) => Version | null,
  rawNames: readonly string[] = [],
) {
  const versions: Version[] = [];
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
  return { categoryId: hasJoined ? ids[0]! : (first ?? ids[0] ?? null), categoryIds: ids };
}

const SAYS_SD = /(?<![a-z\d])(?:sd|lq|360|480|576)/i;

/** Earlier versions stored "SD" for every unknown quality, and a portal's titles are stored for months. */
const isQualityKnown = (
  { quality, qualityUnknown }: Api.Unread<Api.SeriesVersion>,
  rawName: string | undefined,
) => qualityUnknown !== true && (quality !== 'SD' || !rawName || SAYS_SD.test(rawName));

export const seriesFromJson = (object: Api.Unread<Api.Series | Series>): Series | null => {
  const seriesId = readId(object.seriesId);
  const rawNames = textsOf(object.rawNames);
  return seriesId === null
    ? null
    : {
        seriesId,
        name: storedText(object.name) ?? '',
        cover: storedText(object.cover),
        backdropUrl: storedText(object.backdropUrl),
        plot: storedText(object.plot),
        cast: storedText(object.cast),
        director: storedText(object.director),
        genre: storedText(object.genre),
        releaseDate: storedText(object.releaseDate),
        rating: realOf(object.rating),
        ...categoriesOf(object),
        lastModified: storedText(object.lastModified),
        episodeRunTime: storedText(object.episodeRunTime),
        tmdbId: wholeNumberOf(object.tmdbId),
        rawName: storedText(object.rawName),
        rawNames,
        versions: versionsOf(object.resolutions, seriesVersionFromJson, rawNames),
      };
};

export const filmFromJson = (object: Api.Unread<Api.Film | Film>): Film | null => {
  const streamId = readId(object.streamId);
  const rawNames = textsOf(object.rawNames);
  return streamId === null
    ? null
    : {
        streamId,
        name: storedText(object.name) ?? storedText(object.displayName) ?? '',
        displayName: storedText(object.displayName),
        logo: storedText(object.logo),
        backdropUrl: storedText(object.backdropUrl),
        ...categoriesOf(object),
        rating: numberOf(object.rating),
        added: storedText(object.added),
        isAdult: object.isAdult === true,
        containerExtension: storedText(object.containerExtension),
        tmdbId: wholeNumberOf(object.tmdbId),
        rawName: storedText(object.rawName),
        rawNames,
        versions: versionsOf(object.resolutions, filmVersionFromJson, rawNames),
      };
};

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

const numberOf = (value: unknown) => (typeof value === 'number' ? value : null);

/** Earlier versions stored one, unless it was the title's own. */
function ownCategoriesOf({ categoryId, categoryIds }: Api.Unread<FilmVersion & { categoryId: string }>) {
  const isKnown = categoryId !== undefined || categoryIds !== undefined;
  return isKnown && { categoryIds: categoryIdsOfRow({ category_id: categoryId, category_ids: categoryIds }) };
}

export function seriesVersionFromJson(
  object: Api.Unread<Api.SeriesVersion | SeriesVersion>,
  rawName?: string,
): SeriesVersion | null {
  const seriesId = readId(object.seriesId);
  return seriesId === null
    ? null
    : {
        seriesId,
        quality: storedText(object.quality) ?? 'SD',
        isBackup: object.isBackup === true,
        qualityKnown: isQualityKnown(object, rawName),
        ...ownCategoriesOf(object),
      };
}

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
  object: Api.Unread<Api.FilmVersion | FilmVersion>,
  rawName?: string,
): FilmVersion | null {
  const version = versionOptionFromJson(object);
  return (
    version && {
      ...version,
      containerExtension: storedText(object.containerExtension) ?? 'mp4',
      qualityKnown: isQualityKnown(object, rawName),
      ...ownCategoriesOf(object),
    }
  );
}

/** The stored form calls the versions `resolutions`. */
const toStored = <Item extends { versions: readonly { quality: string; qualityKnown: boolean }[] }>({
  versions,
  ...item
}: Item) => ({
  ...item,
  resolutions: versions.map(({ quality, qualityKnown, ...version }) =>
    qualityKnown ? { ...version, quality } : { ...version, qualityUnknown: true },
  ),
});

export const storedForms: ItemForms<CatalogueItems> = {
  movie: {
    toJson: toStored,
    fromJson: filmFromJson,
    own: {
      numbers: ['streamId', 'rating', 'tmdbId'],
      texts: ['name', 'logo', 'backdropUrl', 'added', 'rawName', 'rawNames'],
      versionId: 'streamId',
    },
  } satisfies ItemForm<Film>,
  series: {
    toJson: toStored,
    fromJson: seriesFromJson,
    own: {
      numbers: ['seriesId', 'rating', 'tmdbId'],
      texts: [
        ...(['name', 'cover', 'backdropUrl', 'plot', 'cast', 'director', 'genre'] as const),
        ...(['releaseDate', 'lastModified', 'episodeRunTime', 'rawName', 'rawNames'] as const),
      ],
      versionId: 'seriesId',
    },
  } satisfies ItemForm<Series>,
  channel: {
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
