/*
 * Flattens a matched sports event into a line that can be shown, stored as JSON and read back, and
 * judges whether such a line is still current. The two JSON functions belong together: fields that
 * are null are left out on writing and come back as null on reading.
 */
import { HOUR_MS, MINUTE_MS } from '#core/days.ts';
import { isObject } from '#core/read_values.ts';
import { liveMinute, type MatchedEvent, matchTitle, primaryChannel } from '#features/agenda';

/** One line about a sports event that is live or coming up. */
export interface RecentSearchItem {
  readonly id: string;
  readonly title: string;
  readonly status: string;
  readonly minute: number | null;
  readonly startsAt: number | null;
  readonly streamId: number | null;
  readonly channelName: string | null;
  /** The device guessed the channel from a broadcaster's name. */
  readonly deviceMatched: boolean;
}

export const isLiveSearchStatus = (status: string) => ['live', 'soon', 'tonight'].includes(status);

export function recentItemFromEvent(event: MatchedEvent): RecentSearchItem {
  const channel = primaryChannel(event);
  return {
    id: event.id,
    title: matchTitle(event),
    status: event.status,
    minute: liveMinute(event),
    startsAt: event.startsAt,
    streamId: channel?.streamId ?? null,
    channelName: channel?.name ?? null,
    deviceMatched: channel?.probable ?? false,
  };
}

/**
 * The start is written as ISO text. An invalid time would make toISOString throw, so startsAt has
 * to be null or a valid time.
 */
export function recentItemToJson(item: RecentSearchItem) {
  const startsAt = item.startsAt === null ? null : new Date(item.startsAt).toISOString();
  return Object.fromEntries(Object.entries({ ...item, startsAt }).filter(([, value]) => value !== null));
}

/**
 * Null for a row without id or title. Other fields fall back singly: a missing status reads as
 * "soon", and an unreadable start as null.
 */
export function recentItemFromJson(row: unknown): RecentSearchItem | null {
  if (!isObject(row) || row.id == null || row.title == null) return null;
  return {
    id: String(row.id),
    title: String(row.title),
    status: String(row.status ?? 'soon'),
    minute: typeof row.minute === 'number' ? row.minute : null,
    startsAt: Date.parse(String(row.startsAt)) || null,
    streamId: typeof row.streamId === 'number' ? row.streamId : null,
    channelName: row.channelName == null ? null : String(row.channelName),
    deviceMatched: row.deviceMatched === true,
  };
}

/** Stored lines can be hours old, so their status alone does not tell. */
export function isCurrentLiveLine({ status, startsAt }: RecentSearchItem, now: number) {
  if (startsAt === null) return status === 'live';
  if (status === 'live') return now - startsAt < 3 * HOUR_MS;
  // A "soon" line for 20:00 is current from just after midnight until shortly before 20:15.
  return startsAt > now - 15 * MINUTE_MS && startsAt < now + 20 * HOUR_MS;
}
