/*
 * Searches the programme guides already in memory for a query and joins the finds with matched
 * sports events into one short list. Programme lines come from searchGuideProgrammes, at most six
 * and sorted by start; mergeGuideLines puts up to two events before them and cuts the whole to
 * three.
 */
import { DAY_MS } from '#core/days.ts';
import type { MatchedEvent } from '#features/agenda';
import type { LiveTvStore, Programme } from '#features/catalogue';
import { channelDisplayName } from '#text/channels/shown_name.ts';
import { titleMatchKey } from '#text/title_keys.ts';
import { recentItemFromEvent } from './recent_search_item.ts';

/** A programme or sports event that a query has found. */
export interface TvSearchGuideLine {
  readonly title: string;
  readonly channelName: string | null;
  readonly streamId: number | null;
  readonly startsAt: number | null;
  readonly isLive: boolean;
  readonly minute: number | null;
  /** Play the viewer's preferred quality of the channel instead of this exact stream. */
  readonly pickVersion: boolean;
}

const MOST_PROGRAMMES = 6;
/**
 * Weak keys let a cached title key go together with its programme, so replaced guides are not kept
 * alive.
 */
const titleKeys = new WeakMap<Programme, string>();

function keyOf(programme: Programme) {
  const key = titleKeys.get(programme) ?? titleMatchKey(programme.title);
  titleKeys.set(programme, key);
  return key;
}

/**
 * Searches the next 24 hours of the guides that the device holds already. A channel gives one line at most.
 */
export function searchGuideProgrammes(
  liveTv: Pick<LiveTvStore, 'heldProgrammes' | 'channelByStreamId' | 'visibleChannels'>,
  query: string,
  now = Date.now(),
): TvSearchGuideLine[] {
  const key = titleMatchKey(query);
  // The length that counts is that of the key, not of the typed text.
  if (key.length < 3) return [];
  const isWanted = (programme: Programme) => {
    const { startTime, endTime } = programme;
    // A running programme counts until its end: at noon, one from 11:30 to 12:30 passes. One that
    // lacks a time never does.
    const isInTime = startTime && endTime && +endTime >= now && +startTime <= now + DAY_MS;
    return isInTime && keyOf(programme).includes(key);
  };
  const lines = new Map<number, TvSearchGuideLine & { startsAt: number }>();
  for (const [streamId, programmes] of liveTv.heldProgrammes) {
    const programme = programmes.find(isWanted);
    const channel = programme && liveTv.channelByStreamId(streamId);
    // Streams that resolve to the same channel share one line, and a channel that is not visible
    // takes none of the six places.
    if (!channel || lines.has(channel.streamId) || !liveTv.visibleChannels().includes(channel)) continue;
    const startsAt = Number(programme.startTime);
    lines.set(channel.streamId, {
      title: programme.title,
      channelName: channelDisplayName(channel),
      streamId: channel.streamId,
      startsAt,
      isLive: startsAt <= now,
      minute: null,
      pickVersion: true,
    });
    // Stops in the order of heldProgrammes, so these are the first six found, not the six that
    // start earliest.
    if (lines.size === MOST_PROGRAMMES) break;
  }
  return [...lines.values()].sort((a, b) => a.startsAt - b.startsAt);
}

export function mergeGuideLines(
  events: readonly MatchedEvent[],
  programmes: readonly TvSearchGuideLine[],
): TvSearchGuideLine[] {
  const eventLines = events
    .slice(0, 2)
    .map(recentItemFromEvent)
    .map((line) => ({ ...line, isLive: line.status === 'live', pickVersion: line.deviceMatched }));
  // With two events there is room for one programme; without events, for three.
  return [...eventLines, ...programmes].slice(0, 3);
}
