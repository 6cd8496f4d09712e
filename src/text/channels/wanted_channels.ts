/*
 * Reduces a long channel list to at most 80 channels, each taken once. The candidates are indexed
 * by name, and the index gives each stream id the key of its channel. Two passes then fill one
 * shared map: first the names asked for, then the patterns. The map refuses repeated keys and
 * anything over the limit, and its insertion order is the order of the result, so the passes
 * cannot be swapped.
 */
import { buildChannelNameIndex, findChannelMatches } from './channel_index.ts';
import { normaliseChannelText } from './match_text.ts';

export interface WantedChannelCandidate {
  streamId: number;
  name: string;
  category: string | null;
  epgChannelId: string | null;
  versions: readonly { streamId: number; quality: string; label: string; isBackup: boolean }[];
}
export interface WantedChannelQuery {
  candidates: readonly WantedChannelCandidate[];
  preferNames: readonly string[];
  /** Regular expressions in any case; those that cannot be read are left out. */
  categoryPatterns: readonly string[];
  namePatterns: readonly string[];
  limit: number;
  /** The viewer's country. */
  country: string | null;
}
/**
 * The stream id and name may be those of one of the candidate's versions.
 */
export interface SelectedChannel {
  streamId: number;
  name: string;
  category: string | null;
  epgChannelId: string | null;
}

const MOST_CHANNELS = 80;
const MOST_ALTERNATIVE_NAMES = 3;

/** The channels whose guide is worth fetching: those asked for by name, then those that fit the patterns. */
export function selectWantedChannels(query: WantedChannelQuery): SelectedChannel[] {
  const { candidates } = query;
  const limit = Math.min(query.limit, MOST_CHANNELS);
  if (limit <= 0 || candidates.length === 0) return [];

  const index = buildChannelNameIndex(
    candidates.map(({ streamId, name, category, epgChannelId, versions }) => ({
      streamId,
      name,
      group: category,
      epgId: epgChannelId,
      alternativeNames: versions.slice(0, MOST_ALTERNATIVE_NAMES).map(({ label }) => label),
    })),
  );
  const keyOf = new Map<number, string>();
  // An id listed under several keys keeps the first.
  for (const { countryKey, streamIds } of index.byCountryKey.values())
    for (const id of streamIds) if (!keyOf.has(id)) keyOf.set(id, countryKey);

  const selected = new Map<string, SelectedChannel>();
  // The first candidate of a channel decides its form. One whose stream has no key in the index is
  // skipped.
  const add = (candidate: WantedChannelCandidate) => {
    const key = keyOf.get(candidate.streamId);
    if (key && selected.size < limit && !selected.has(key)) selected.set(key, selectedForm(candidate));
  };

  // Later entries overwrite earlier ones in a map, so the reversal lets the first candidate win
  // when a stream id occurs twice.
  const byStreamId = new Map(candidates.toReversed().map((candidate) => [candidate.streamId, candidate]));
  const viewerCountry = query.country?.toUpperCase();
  for (const name of query.preferNames) {
    // Country outweighs exactness: 0 is an exact match in the viewer's country, 1 a loose one
    // there, 2 an exact match elsewhere and 3 a loose one elsewhere.
    const order = ({ entry, isLoose }: ReturnType<typeof findChannelMatches>[number]) =>
      (entry.country === viewerCountry ? 0 : 2) + (isLoose ? 1 : 0);
    for (const { entry } of findChannelMatches(name, index).sort((a, b) => order(a) - order(b)))
      add(byStreamId.get(entry.streamIds[0]!)!);
  }

  const categoryPatterns = compile(query.categoryPatterns);
  const namePatterns = compile(query.namePatterns);
  const fitsInPart: WantedChannelCandidate[] = [];
  for (const candidate of candidates) {
    // Stopping early loses nothing, since the partial fits gathered so far would find no room
    // either.
    if (selected.size >= limit) break;
    const fitsCategory = matchesAnyPattern(categoryPatterns, candidate.category);
    const fitsName = matchesAnyPattern(namePatterns, candidate.name);
    if (fitsCategory && fitsName) add(candidate);
    else if (fitsCategory || fitsName) fitsInPart.push(candidate);
  }
  fitsInPart.forEach(add);
  return [...selected.values()];
}

function selectedForm({ streamId, name, category, epgChannelId, versions }: WantedChannelCandidate) {
  // Without versions `best` is undefined, and the candidate's own id and name are used. A blank
  // label also falls back to the name.
  const best = bestGuideVersion(versions);
  return {
    streamId: best?.streamId ?? streamId,
    name: best?.label.trim() || name,
    category,
    epgChannelId: epgChannelId?.trim() || null,
  };
}

/** Full HD comes first, because guides usually know the channel by that stream's name. */
const GUIDE_QUALITIES = ['FHD', 'HD', 'FHD+', '4K'];
/**
 * Unknown labels rank 4, behind "4K" at 3.
 */
function guideVersionRank(quality: string) {
  const rank = GUIDE_QUALITIES.indexOf(quality.toUpperCase());
  return rank < 0 ? GUIDE_QUALITIES.length : rank;
}
const bestGuideVersion = (versions: WantedChannelCandidate['versions']) =>
  versions.toSorted(
    (a, b) =>
      Number(a.isBackup) - Number(b.isBackup) || guideVersionRank(a.quality) - guideVersionRank(b.quality),
  )[0];

/**
 * The flags leave out "g", with which `test` would remember its position and miss matches when a
 * pattern is reused.
 */
function compile(patterns: readonly string[]) {
  return patterns.flatMap((pattern) => {
    for (const flags of ['i', 'iu'])
      try {
        return new RegExp(pattern, flags);
      } catch {
        // Some patterns are only valid with the other flags. Those that never compile are skipped.
      }
    return [];
  });
}

/**
 * The plain form lets "^sports" fit "SPÓRTS", and the raw text serves patterns that contain
 * accents themselves. Null or empty text fits nothing.
 */
const matchesAnyPattern = (patterns: readonly RegExp[], text: string | null) =>
  !!text && patterns.some((pattern) => pattern.test(normaliseChannelText(text)) || pattern.test(text));
