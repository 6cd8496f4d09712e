import type { NamedChannel } from './shown_name.ts';

export interface StoredChannel extends NamedChannel {
  formerNames?: readonly string[] | undefined;
}

const NONE: readonly string[] = [];

/**
 * The key that stands for a name in favourites and preferences. Stored data depends on every character of it.
 */
export const storedKey = (name: string) =>
  name
    .toLowerCase()
    .replace(
      /\b(fhd\+?|uhd|4k|hd|sd|h\.?265|hevc|h\.?264|avc|1080p?|720p?|480p?|bkp|backup|lq|full\s*hd)\b/gi,
      '',
    )
    .replace(/[\s_\-|]+/g, ' ')
    .trim();

/** The name from which `favouriteKey` is derived, here and by the backend. */
export const storedName = ({ name, displayName, formerNames }: StoredChannel) =>
  displayName ?? (formerNames?.length ? expandFormerName(formerNames[0]!, name) : name);

/** The key under which a channel's favourite and choices are stored. Empty for a channel called "4K". */
export const favouriteKey = (channel: StoredChannel) => storedKey(storedName(channel));

/** `storedName`, followed by those under which the channel was known while its streams were listed apart. */
export function storedNames(channel: StoredChannel): readonly string[] {
  const { name, displayName, formerNames = NONE } = channel;
  if (formerNames.length === 0 || typeof displayName === 'string') return [storedName(channel)];
  return [...new Set([...formerNames.map((former) => expandFormerName(former, name)), name])];
}

/**
 * `favouriteKey`, followed by those under which the channel's favourite and choices
 * may have been stored earlier.
 */
export function favouriteKeys(channel: StoredChannel): readonly string[] {
  const keys = storedNames(channel).map(storedKey);
  const all = [...keys, ...otherFormOf(keys[0]!)];
  // Most channels have one name, whose two forms differ.
  return keys.length > 1 ? [...new Set(all)] : all;
}

/** "fr tf1" for "fr: tf1" and the other way round, because lists change between "FR: TF1" and "FR - TF1". */
function otherFormOf(key: string) {
  const [, section, colon, name] = /^([a-z]{2,3})(:?) ?(?<=[: ])(\S.*)$/.exec(key) ?? [];
  return section ? [`${section}${colon ? '' : ':'} ${name}`] : [];
}

/**
 * Stands for the channel's own words, so that all channels of a list share a few former
 * names such as "FR| \0 ᴴᴰ".
 */
const OWN_WORDS = '\0';

/**
 * Packs the names under which a channel's streams were listed. Empty when they all have the key of its name.
 */
export function packFormerNames(name: string, listedNames: Iterable<string>): readonly string[] {
  const own = storedKey(name);
  const byKey = new Map<string, string>();
  for (const listed of listedNames) {
    const key = listed === name ? own : storedKey(listed);
    if (!byKey.has(key)) byKey.set(key, listed);
  }
  if (byKey.size === 1 && byKey.has(own)) return NONE;
  // The plainest name goes first: it is the one that is stored from now on.
  const names = byKey.has(own)
    ? [name, ...[...byKey].flatMap(([key, former]) => (key === own ? [] : former))]
    : [...byKey.values()];
  return names.map((former) => former.replace(ownWordsOf(name), OWN_WORDS));
}
const expandFormerName = (former: string, name: string) => former.replace(OWN_WORDS, () => ownWordsOf(name));

const ownWordsOf = (name: string) =>
  name.slice(Math.max(...['|', ':', ']'].map((mark) => name.lastIndexOf(mark))) + 1).trim() || name;
