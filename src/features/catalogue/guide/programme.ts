import { objectsOf, textOf, wholeNumberOf } from '#sources/catalogue/row_facts.ts';
import type { Row } from '#text/row_values.ts';
import { decodeGuideTexts } from './guide_text.ts';

/** What a channel shows between two instants. */
export interface Programme {
  readonly id: string | null;
  readonly title: string;
  readonly description: string;
  /** As written by the provider, whose clock can be hours off: replays are asked for by that clock. */
  readonly start: string | null;
  readonly end: string | null;
  readonly channelId: string | null;
  /** When it really runs. */
  readonly startTime: Date | null;
  readonly endTime: Date | null;
}

export type ProgrammesByStream = ReadonlyMap<number, readonly Programme[]>;

/** What stands under a key that names no stream is left out. */
export const readProgrammesByStream = (rows: Row): ProgrammesByStream =>
  new Map(
    Object.entries(rows)
      .filter(([streamId]) => /^\d+$/.test(streamId))
      .map(([streamId, programmes]) => [Number(streamId), objectsOf(programmes).map(programmeFromJson)]),
  );

/** The form of the backend, which we also store. */
export function programmeFromJson(row: Row): Programme {
  const start = textOf(row.start);
  const end = textOf(row.end);
  return {
    id: textOf(row.id),
    start,
    end,
    channelId: textOf(row.channelId),
    title: textOf(row.title) ?? '',
    description: textOf(row.description) ?? '',
    startTime: instantOf(row.startTimestamp) ?? parseGuideTime(start),
    endTime: instantOf(row.stopTimestamp) ?? parseGuideTime(end),
  };
}

export const programmeToJson = ({ startTime, endTime, ...programme }: Programme) => ({
  ...programme,
  startTimestamp: startTime && Math.floor(startTime.getTime() / 1000),
  stopTimestamp: endTime && Math.floor(endTime.getTime() / 1000),
});

/** One channel's guide of an Xtream server. `zoneOffsetMs` is how far its clock is ahead of universal time, if known. */
export function programmesFromXtream(rows: readonly Row[], zoneOffsetMs: number | null): Programme[] {
  const texts = decodeGuideTexts(rows.flatMap(({ title, description }) => [title, description]));
  return rows.map((row, i) => {
    const start = textOf(row.start);
    const end = textOf(row.end) ?? textOf(row.stop);
    return {
      id: textOf(row.id),
      start,
      end,
      channelId: textOf(row.channel_id),
      title: texts[2 * i]!,
      description: texts[2 * i + 1]!,
      startTime: instantOf(row.start_timestamp) ?? parseGuideTime(start, zoneOffsetMs),
      endTime: instantOf(row.stop_timestamp) ?? parseGuideTime(end, zoneOffsetMs),
    };
  });
}

/**
 * "2026-05-01 20:00:00" or seconds since 1970. A time that names no zone is one of the provider's, else of this device.
 */
export function parseGuideTime(text: string | null, zoneOffsetMs: number | null = null) {
  if (text === null || text === '') return null;
  if (/^\d+$/.test(text)) return instantOf(text);
  const written = text.trim().replace(' ', 'T');
  const isPlain = /T[\d:.]+$/.test(written);
  const time = Date.parse(isPlain && zoneOffsetMs !== null ? `${written}Z` : written);
  if (Number.isNaN(time)) return null;
  return new Date(isPlain && zoneOffsetMs !== null ? time - zoneOffsetMs : time);
}

/** From 0 to 1: how far it has run. */
export function airingProgress({ startTime, endTime }: Programme, now = Date.now()) {
  if (!startTime || !endTime || now < startTime.getTime()) return 0;
  if (now > endTime.getTime()) return 1;
  const total = Math.floor((endTime.getTime() - startTime.getTime()) / 1000);
  return total > 0 ? Math.floor((now - startTime.getTime()) / 1000) / total : 0;
}

/** Null also for 0, which servers send when they know no time. */
function instantOf(seconds: unknown) {
  const time = new Date((wholeNumberOf(seconds) || Number.NaN) * 1000);
  return Number.isNaN(time.getTime()) ? null : time;
}
