import { countryCodeOf, countryOfChannel } from './country.ts';
import { parseChannelName } from './match_key.ts';
import { SimilarNames } from './similar_names.ts';

export interface ChannelIndexInput {
  streamId: number;
  name: string;
  group: string | null;
  epgId: string | null;
  /** Searched for a country when name, group and guide id reveal none. */
  alternativeNames: readonly string[];
}
export interface ChannelNameEntry {
  /** Country (or "?") and name: "FR|tf 1". */
  countryKey: string;
  country: string | null;
  displayName: string;
  streamIds: number[];
}
/** Indexes a playlist's channels by normalised name, so that different spellings find the same channel. */
export interface ChannelNameIndex {
  byCountryKey: ReadonlyMap<string, ChannelNameEntry>;
  byKey: ReadonlyMap<string, readonly ChannelNameEntry[]>;
  /** Numbered sports channels by their family. */
  byFamily: ReadonlyMap<string, readonly ChannelNameEntry[]>;
  /** Channels whose keys are spelled nearly like this one, the most similar first. */
  similarTo(key: string): readonly ChannelNameEntry[];
}

/** A channel with its name parsed. Parsing is the slow part of indexing, so long lists do it in a worker. */
export interface KeyedChannel {
  streamId: number;
  key: string;
  familyBase: string | null;
  country: string | null;
  displayName: string;
}

/** Leaves out time-shifted copies and channels without a name. */
export const keyChannels = (inputs: readonly ChannelIndexInput[]): KeyedChannel[] =>
  inputs.flatMap(({ streamId, name, group, epgId, alternativeNames }) => {
    const parsed = parseChannelName(name);
    if (parsed.isTimeshift || !parsed.key) return [];
    return {
      streamId,
      key: parsed.key,
      familyBase: parsed.familyBase,
      country:
        countryOfChannel(name, group, epgId) ?? firstCountry(alternativeNames, group) ?? parsed.country,
      displayName: parsed.ownName,
    };
  });

/** An index that is filled piece by piece. */
export class GrowingChannelNameIndex implements ChannelNameIndex {
  readonly #similar = new SimilarNames();
  readonly byCountryKey = new Map<string, ChannelNameEntry>();
  readonly byKey = new Map<string, ChannelNameEntry[]>();
  readonly byFamily = new Map<string, ChannelNameEntry[]>();

  add(channels: readonly KeyedChannel[]) {
    for (const { streamId, key, familyBase, country, displayName } of channels) {
      const countryKey = `${country ?? '?'}|${key}`;
      let entry = this.byCountryKey.get(countryKey);
      if (!entry) {
        entry = { countryKey, country, displayName, streamIds: [] };
        this.byCountryKey.set(countryKey, entry);
        if (!this.byKey.has(key)) this.#similar.add(key);
        listUnder(this.byKey, key, entry);
        if (familyBase) listUnder(this.byFamily, familyBase, entry);
      }
      if (!entry.streamIds.includes(streamId)) entry.streamIds.push(streamId);
    }
    return this;
  }

  similarTo(key: string) {
    return this.#similar.find(key).flatMap((similar) => this.byKey.get(similar) ?? []);
  }
}

export const buildChannelNameIndex = (inputs: readonly ChannelIndexInput[]) =>
  new GrowingChannelNameIndex().add(keyChannels(inputs));

function firstCountry(names: readonly string[], group: string | null) {
  for (const name of names) {
    const country = countryOfChannel(name, group);
    if (country) return country;
  }
  return null;
}

function listUnder<Item>(lists: Map<string, Item[]>, key: string, item: Item) {
  const list = lists.get(key);
  if (list) list.push(item);
  else lists.set(key, [item]);
}

export interface ChannelMatch {
  entry: ChannelNameEntry;
  /** Another channel of the same family, "bein sports 2" for "bein sports", or one with a similar name. */
  isLoose: boolean;
  isCountryConfirmed: boolean;
}

/** "Eleven Sports 1" and "DAZN 1" are one channel in Portugal. Returns the other name, or an empty one. */
function portugueseNameOf(key: string) {
  const [, name, number] = /^(eleven sports|dazn) (\d)$/.exec(key) ?? [];
  return name ? `${name === 'dazn' ? 'eleven sports' : 'dazn'} ${number}` : '';
}

/** The one search for a channel that is known by name. `country` is a code or a name. */
export function findChannelMatches(
  name: string,
  index: ChannelNameIndex,
  country: string | null = null,
): ChannelMatch[] {
  const asked = country && (countryCodeOf(country) ?? country);
  const { key, familyBase, number, country: named } = parseChannelName(name, asked);
  const wanted = asked ?? named;
  const isOf = (entry: ChannelNameEntry) => !!wanted && entry.country === wanted;
  const inCountry = (entries: readonly ChannelNameEntry[] = [], isLoose = true) =>
    entries
      .filter((entry) => !wanted || !entry.country || isOf(entry))
      .map((entry) => ({ entry, isLoose, isCountryConfirmed: isOf(entry) }));
  const inPortugal = (index.byKey.get(portugueseNameOf(key)) ?? []).filter(
    (entry) => (entry.country ?? wanted) === 'PT',
  );
  const matches = inCountry([...(index.byKey.get(key) ?? []), ...inPortugal], false);
  if (matches.length > 0 || !key) return matches;
  if (number === null && familyBase && wanted) {
    const family = index.byFamily.get(familyBase)?.filter(isOf);
    if (family?.length) return inCountry(family);
  }
  return inCountry(index.similarTo(key));
}
