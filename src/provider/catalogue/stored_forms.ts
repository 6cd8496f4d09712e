import type { ItemForm, ItemForms } from '#core/storage/catalogue_jobs.ts';
import type { Row } from '#text/row_values.ts';
import { packedChannels } from './packed_channels.ts';
import type {
  CatalogueItems,
  ChannelVersion,
  Film,
  FilmVersion,
  LiveChannel,
  Series,
  SeriesVersion,
} from './records.ts';
import { isObject, realOf, textOf, wholeNumberOf } from './row_facts.ts';

/** The JSON form of catalogue lists, in files and in the backend's responses. */

/** Accepts a number or a decimal string. Anything else is not an id. */
export function readId(value: unknown) {
  const id = wholeNumberOf(value);
  return id !== null && id >= 0 ? id : null;
}

const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : []);
const isText = (value: unknown) => typeof value === 'string';
/** Our own lists contain strings already, and using them unchanged makes long lists load faster. */
const textsOf = (value: unknown) => {
  const list = listOf(value);
  return list.every(isText) ? (list as readonly string[]) : list.map((element) => textOf(element) ?? '');
};

/** Versions without an id are left out. */
function versionsOf<Version>(value: unknown, read: (version: Row) => Version | null) {
  const versions: Version[] = [];
  for (const element of listOf(value)) {
    const version = isObject(element) ? read(element) : null;
    if (version !== null) versions.push(version);
  }
  return versions;
}

export const seriesFromJson = (object: Row): Series | null => {
  const seriesId = readId(object.seriesId);
  return seriesId === null
    ? null
    : {
        seriesId,
        name: textOf(object.name) ?? '',
        cover: textOf(object.cover),
        backdropUrl: textOf(object.backdropUrl),
        plot: textOf(object.plot),
        cast: textOf(object.cast),
        director: textOf(object.director),
        genre: textOf(object.genre),
        releaseDate: textOf(object.releaseDate),
        rating: realOf(object.rating),
        categoryId: textOf(object.categoryId),
        categoryIds: textsOf(object.categoryIds),
        lastModified: textOf(object.lastModified),
        episodeRunTime: textOf(object.episodeRunTime),
        tmdbId: wholeNumberOf(object.tmdbId),
        rawName: textOf(object.rawName),
        rawNames: textsOf(object.rawNames),
        versions: versionsOf(object.resolutions, seriesVersionFromJson),
      };
};

export const filmFromJson = (object: Row): Film | null => {
  const streamId = readId(object.streamId);
  return streamId === null
    ? null
    : {
        streamId,
        name: textOf(object.name) ?? textOf(object.displayName) ?? '',
        displayName: textOf(object.displayName),
        logo: textOf(object.logo),
        backdropUrl: textOf(object.backdropUrl),
        categoryId: textOf(object.categoryId),
        categoryIds: textsOf(object.categoryIds),
        rating: numberOf(object.rating),
        added: textOf(object.added),
        isAdult: object.isAdult === true,
        containerExtension: textOf(object.containerExtension),
        tmdbId: wholeNumberOf(object.tmdbId),
        rawName: textOf(object.rawName),
        rawNames: textsOf(object.rawNames),
        versions: versionsOf(object.resolutions, filmVersionFromJson),
      };
};

export const liveChannelFromJson = (object: Row): LiveChannel | null => {
  const streamId = readId(object.streamId);
  return streamId === null
    ? null
    : {
        streamId,
        name: textOf(object.name) ?? textOf(object.displayName) ?? '',
        displayName: textOf(object.displayName),
        logo: textOf(object.logo),
        categoryId: textOf(object.categoryId),
        categoryIds: textsOf(object.categoryIds),
        epgChannelId: textOf(object.epgChannelId),
        added: textOf(object.added),
        isAdult: object.isAdult === true,
        versions: versionsOf(object.resolutions, channelVersionFromJson),
        otherStreamIds: listOf(object.otherStreamIds).flatMap((id) => readId(id) ?? []),
        formerNames: textsOf(object.formerNames),
      };
};

const numberOf = (value: unknown) => (typeof value === 'number' ? value : null);

export function seriesVersionFromJson(object: Row): SeriesVersion | null {
  const seriesId = readId(object.seriesId);
  return seriesId === null
    ? null
    : {
        seriesId,
        quality: textOf(object.quality) ?? 'SD',
        isBackup: object.isBackup === true,
        qualityKnown: object.qualityUnknown !== true,
      };
}

export function versionOptionFromJson(object: Row): ChannelVersion | null {
  const streamId = readId(object.streamId);
  return streamId === null
    ? null
    : {
        streamId,
        quality: textOf(object.quality) ?? 'SD',
        label: textOf(object.label) ?? '',
        rank: numberOf(object.rank) ?? 0,
        isBackup: object.isBackup === true,
      };
}

/** The backend leaves out `qualityKnown`. The label then tells whether "SD" is only the default. */
function channelVersionFromJson(object: Row): ChannelVersion | null {
  const version = versionOptionFromJson(object);
  const { qualityKnown, hasArchive } = object;
  return (
    version && {
      ...version,
      ...(typeof qualityKnown === 'boolean' && { qualityKnown }),
      ...(typeof hasArchive === 'boolean' && { hasArchive }),
    }
  );
}

export function filmVersionFromJson(object: Row): FilmVersion | null {
  const version = versionOptionFromJson(object);
  return (
    version && {
      ...version,
      containerExtension: textOf(object.containerExtension) ?? 'mp4',
      qualityKnown: object.qualityUnknown !== true,
    }
  );
}

/** The stored form calls the versions `resolutions`. */
const toStored = <Item extends { versions: readonly { qualityKnown?: boolean }[] }>({
  versions,
  ...item
}: Item) => ({
  ...item,
  resolutions: versions.map(({ qualityKnown, ...version }) => version),
});

export const storedForms: ItemForms<CatalogueItems> = {
  movies: { toJson: toStored, fromJson: filmFromJson } satisfies ItemForm<Film>,
  series: { toJson: toStored, fromJson: seriesFromJson } satisfies ItemForm<Series>,
  channels: {
    toJson: ({ versions, ...channel }) => ({ ...channel, resolutions: versions }),
    fromJson: liveChannelFromJson,
    packed: packedChannels,
  } satisfies ItemForm<LiveChannel>,
};
