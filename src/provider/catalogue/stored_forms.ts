import type { ItemForm, ItemForms } from '#core/storage/catalogue_jobs.ts';
import type { Row } from '#text/row_values.ts';
import { packedChannels } from './packed_channels.ts';
import type {
  CatalogueItems,
  ChannelResolution,
  LiveChannel,
  SeriesItem,
  SeriesVariant,
  StreamVariant,
  VodMovie,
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
function variantsOf<Variant>(value: unknown, read: (variant: Row) => Variant | null) {
  const variants: Variant[] = [];
  for (const element of listOf(value)) {
    const variant = isObject(element) ? read(element) : null;
    if (variant !== null) variants.push(variant);
  }
  return variants;
}

export const seriesItemFromJson = (object: Row): SeriesItem | null => {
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
        resolutions: variantsOf(object.resolutions, seriesVariantFromJson),
      };
};

export const vodMovieFromJson = (object: Row): VodMovie | null => {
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
        resolutions: variantsOf(object.resolutions, streamVariantFromJson),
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
        resolutions: variantsOf(object.resolutions, channelResolutionFromJson),
        otherStreamIds: listOf(object.otherStreamIds).flatMap((id) => readId(id) ?? []),
        formerNames: textsOf(object.formerNames),
      };
};

const numberOf = (value: unknown) => (typeof value === 'number' ? value : null);

export function seriesVariantFromJson(object: Row): SeriesVariant | null {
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

export function versionOptionFromJson(object: Row): ChannelResolution | null {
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
function channelResolutionFromJson(object: Row): ChannelResolution | null {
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

export function streamVariantFromJson(object: Row): StreamVariant | null {
  const version = versionOptionFromJson(object);
  return (
    version && {
      ...version,
      containerExtension: textOf(object.containerExtension) ?? 'mp4',
      qualityKnown: object.qualityUnknown !== true,
    }
  );
}

/** Records already have the stored form's field order. Only the fields that it lacks are removed. */
const toStored = <Item extends { resolutions: readonly { qualityKnown?: boolean }[] }>(item: Item) => ({
  ...item,
  resolutions: item.resolutions.map(({ qualityKnown, ...variant }) => variant),
});

export const storedForms: ItemForms<CatalogueItems> = {
  movies: { toJson: toStored, fromJson: vodMovieFromJson } satisfies ItemForm<VodMovie>,
  series: { toJson: toStored, fromJson: seriesItemFromJson } satisfies ItemForm<SeriesItem>,
  channels: {
    toJson: (channel) => channel,
    fromJson: liveChannelFromJson,
    packed: packedChannels,
  } satisfies ItemForm<LiveChannel>,
};
