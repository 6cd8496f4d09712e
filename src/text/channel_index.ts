/*
 * Groups a playlist's channels under normalised keys and later looks a name up among them.
 * Building creates one entry per country and key and files that same object in up to three maps,
 * so stream ids pushed later show up in each of them. A search runs the asked name through the
 * same parser, tries the exact key first and turns to the family only when that finds nothing.
 */
import { channelBaseName } from './channel_base_name.ts';
import { countryCodeOf, countryOfChannel } from './channel_country.ts';
import { parseChannelName } from './parse_channel_name.ts';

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
  /**
   * Comes from the stream that created the entry; later spellings of the same channel don't change
   * it.
   */
  displayName: string;
  streamIds: number[];
}
/** Indexes a playlist's channels by normalised name, so that different spellings find the same channel. */
export interface ChannelNameIndex {
  byCountryKey: ReadonlyMap<string, ChannelNameEntry>;
  byKey: ReadonlyMap<string, readonly ChannelNameEntry[]>;
  /** Numbered sports channels by their family. */
  byFamily: ReadonlyMap<string, readonly ChannelNameEntry[]>;
}

export function buildChannelNameIndex(inputs: readonly ChannelIndexInput[]): ChannelNameIndex {
  const byCountryKey = new Map<string, ChannelNameEntry>();
  const byKey = new Map<string, ChannelNameEntry[]>();
  const byFamily = new Map<string, ChannelNameEntry[]>();
  for (const { streamId, name, group, epgId, alternativeNames } of inputs) {
    const parsed = parseChannelName(name);
    if (parsed.isTimeshift || !parsed.key) continue;
    // The first source that isn't null wins, so the country that the parser read counts only when
    // all others fail.
    const country = countryOfChannel(name, group, epgId) ?? firstCountry(alternativeNames) ?? parsed.country;
    const countryKey = `${country ?? '?'}|${parsed.key}`;
    let entry = byCountryKey.get(countryKey);
    if (!entry) {
      // The code goes only when a blank and more text follow: "FR TF1" gives "TF1", while a
      // channel called "DE" keeps its name.
      const displayName = channelBaseName(name).replace(
        /^(?:CA|US|UK|FR|PT|ES|SE|DE|IT|BE|NL|BR|CH)\s+(?=\S)/i,
        '',
      );
      entry = { countryKey, country, displayName, streamIds: [] };
      byCountryKey.set(countryKey, entry);
      // Done only for a new entry, or a second stream of the channel would list it twice.
      listUnder(byKey, parsed.key, entry);
      if (parsed.familyBase) listUnder(byFamily, parsed.familyBase, entry);
    }
    if (!entry.streamIds.includes(streamId)) entry.streamIds.push(streamId);
  }
  return { byCountryKey, byKey, byFamily };
}

function firstCountry(names: readonly string[]) {
  for (const name of names) {
    const country = countryOfChannel(name);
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
  /** Another channel of the same family: "bein sports 2" for "bein sports". */
  isLoose: boolean;
  isCountryConfirmed: boolean;
}

/** `country` is a code or a name. */
export function findChannelMatches(
  name: string,
  index: ChannelNameIndex,
  country: string | null = null,
): ChannelMatch[] {
  const asked = country && (countryCodeOf(country) ?? country);
  const parsed = parseChannelName(name, asked);
  const wanted = asked ?? parsed.country;
  // Entries without a country stay as unconfirmed matches: "FR" keeps "FR" and "?" but drops "UK".
  const matches = (index.byKey.get(parsed.key) ?? [])
    .filter((entry) => !wanted || !entry.country || entry.country === wanted)
    .map((entry) => ({ entry, isLoose: false, isCountryConfirmed: !!wanted && entry.country === wanted }));
  // A name with a number never falls back to its family, since "bein sports 3" must not yield
  // "bein sports 2".
  if (matches.length > 0 || parsed.number !== null || !parsed.familyBase || !wanted) return matches;
  return (index.byFamily.get(parsed.familyBase) ?? [])
    .filter((entry) => entry.country === wanted)
    .map((entry) => ({ entry, isLoose: true, isCountryConfirmed: true }));
}
