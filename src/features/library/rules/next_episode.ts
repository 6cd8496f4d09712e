import { MINUTE_MS } from '#core/days.ts';
import {
  areInOneRow,
  type EpisodeNumber,
  followingEpisode,
  isBefore,
  keyOfNumber,
} from '#features/catalogue';
import { isCompleted, type WatchProgressItem } from '../services/watch_progress_item.ts';

/** What plays next of a series, and from where. Both times are 0 if nobody has begun it. */
export interface NextEpisode extends EpisodeNumber, Pick<WatchProgressItem, 'positionMs' | 'durationMs'> {}

/** The progress of one series in all of its versions, newest first. */
type Entries = readonly WatchProgressItem[];
/** The episodes of all versions, in order. */
type Episodes = readonly (EpisodeNumber & { readonly id: string })[];

/** Null when there is nothing to continue: no entry, position 0, or watched to the end. */
export const resumable = (entry: WatchProgressItem | null | undefined) =>
  entry && entry.positionMs > 0 && !isCompleted(entry) ? entry : null;

export const episodeNumberOf = ({ seasonNumber, episodeNumber }: WatchProgressItem): EpisodeNumber | null =>
  seasonNumber === undefined || !episodeNumber ? null : { season: seasonNumber, episodeNum: episodeNumber };

/**
 * How a viewer goes on with a series: with the episode where they are, or the one after it if that was seen.
 * Null to begin with the first, because nothing was watched or nothing follows.
 */
export function nextEpisode(entries: Entries, episodes: Episodes): NextEpisode | null {
  const place = placeOf(entries, episodes);
  const number = place && listedNumber(place, episodes);
  const next = number && isCompleted(place) ? followingEpisode(episodes, number) : number;
  if (!next) return null;
  const { season, episodeNum } = next;
  const isOfNext = (entry: WatchProgressItem) => {
    const own = entry.positionMs > 0 && numberIn(entry, episodes);
    return own && keyOfNumber(own) === keyOfNumber(next);
  };
  const begun = resumable(place) ?? resumable(entries.find(isOfNext));
  return { season, episodeNum, positionMs: begun?.positionMs ?? 0, durationMs: begun?.durationMs ?? 0 };
}

/** The entry that says where the viewer is. */
export function placeOf(entries: Entries, episodes: Episodes = []) {
  const hasStory =
    episodes.some(({ season }) => season > 0) || entries.some(({ seasonNumber = 1 }) => seasonNumber > 0);
  /** Earlier episodes that are only marked as seen do not move the viewer, and neither do seen specials. */
  const moves = (entry: WatchProgressItem, place: WatchProgressItem | null) => {
    const number = numberIn(entry, episodes);
    if (!number) return true;
    if (hasStory && number.season === 0) return resumable(entry) !== null;
    if (entry.positionMs === 0) return followsAnother(number, episodes);
    const current = place && isMarkedAsSeen(entry) && numberIn(place, episodes);
    return !current || !isBefore(number, current);
  };
  return entries.reduceRight<WatchProgressItem | null>(
    (place, entry) => (moves(entry, place) ? entry : place),
    null,
  );
}

/**
 * Backends add an episode at 0:00 when the one before it was seen. For the first episode that says nothing: it
 * was added after a special.
 */
const followsAnother = (number: EpisodeNumber, episodes: Episodes) =>
  episodes.length === 0
    ? number.season > 1 || number.episodeNum > 1
    : episodes.some((each) => areInOneRow(each, number) && isBefore(each, number));

/** Older entries have no number, but the id of their stream. */
const numberIn = (entry: WatchProgressItem, episodes: Episodes): EpisodeNumber | null =>
  episodeNumberOf(entry) ?? findStream(entry, episodes) ?? null;

const findStream = ({ elsewhere, streamId }: WatchProgressItem, episodes: Episodes) =>
  episodes.find(({ id }) => id === (elsewhere?.id ?? String(streamId)));

/** The episodes may have been counted in another way when the entry was saved. */
function listedNumber(entry: WatchProgressItem, episodes: Episodes) {
  const number = numberIn(entry, episodes);
  const isListed = number && episodes.some((each) => keyOfNumber(each) === keyOfNumber(number));
  return isListed ? number : (findStream(entry, episodes) ?? number);
}

/** Marks say whole minutes, at which no real video ends. */
const isMarkedAsSeen = ({ positionMs, durationMs }: WatchProgressItem) =>
  positionMs > 0 && positionMs === durationMs && durationMs % MINUTE_MS === 0;
