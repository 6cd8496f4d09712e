import type * as Api from '#api/index.ts';
import { objectsOf, type Row, textOf, wholeNumberOf } from '#core/read_values.ts';
import type { ProviderGuide, ServerZone } from '#provider/provider_client.ts';
import { decodeGuideTexts, guideText } from '#text/guide_texts.ts';

export interface Programme {
  readonly title: string;
  readonly description: string;
  /** The provider's local time, which can be hours off. Replay requests must use it. */
  readonly start: string | null;
  /** The real start and end. */
  readonly startTime: Date | null;
  readonly endTime: Date | null;
}

export type ProgrammesByStream = ReadonlyMap<number, readonly Programme[]>;

/** Keys that are not stream ids are skipped. */
export const readProgrammesByStream = (rows: Row): ProgrammesByStream =>
  new Map(
    Object.entries(rows)
      .filter(([streamId]) => /^\d+$/.test(streamId))
      .map(([streamId, programmes]) => [
        Number(streamId),
        withoutRepeats(objectsOf(programmes).map(programmeFromJson)),
      ]),
  );

/**
 * Sorts the programmes of a channel by their start. Some guides list them twice, at times with another title. Of
 * those that begin together, the first stays.
 */
export function withoutRepeats(programmes: readonly Programme[]) {
  const starts = new Set<number>();
  const startOf = ({ startTime }: Programme) => (startTime ? +startTime : Number.MAX_VALUE);
  return programmes
    .filter(({ startTime }) => {
      const isRepeat = startTime !== null && starts.has(+startTime);
      if (startTime) starts.add(+startTime);
      return !isRepeat;
    })
    .sort((one, other) => startOf(one) - startOf(other));
}

/** Of programmes in their order, the one that is on at that time. Where two overlap, it is the later one. */
export const programmeAt = (programmes: readonly Programme[], time: number) =>
  programmes.findLast((programme) => isAiringAt(programme, time)) ?? null;

/** True for several programmes where a guide lets them overlap. `programmeAt` picks one. */
export const isAiringAt = ({ startTime, endTime }: Programme, time: number) =>
  startTime !== null && endTime !== null && +startTime <= time && time < +endTime;

/** Parses the backend's format, and what `programmeToJson` has written. */
export function programmeFromJson(
  row: Api.Unread<Api.Programme | ReturnType<typeof programmeToJson>>,
): Programme {
  const start = textOf(row.start);
  const end = textOf(row.end);
  return {
    start,
    // Guides of lists are often escaped twice.
    title: guideText(textOf(row.title) ?? ''),
    description: guideText(textOf(row.description) ?? ''),
    startTime: instantOf(row.startTimestamp) ?? parseGuideTime(start),
    endTime: instantOf(row.stopTimestamp) ?? parseGuideTime(end),
  };
}

export const programmeToJson = ({ startTime, endTime, ...programme }: Programme) => ({
  ...programme,
  startTimestamp: startTime && Math.floor(startTime.getTime() / 1000),
  stopTimestamp: endTime && Math.floor(endTime.getTime() / 1000),
});

/**
 * Reads one channel's guide from an Xtream server. Its clock matters only where the rows name no instants.
 */
export async function readXtreamGuide(
  rows: readonly Row[],
  guide: Pick<ProviderGuide, 'zone'>,
): Promise<Programme[]> {
  const zone = rows.every((row) => instantOf(row.start_timestamp)) ? null : await guide.zone();
  const texts = decodeGuideTexts(rows.flatMap(({ title, description }) => [title, description]));
  return rows.map((row, i) => {
    const start = textOf(row.start);
    const end = textOf(row.end) ?? textOf(row.stop);
    return {
      start,
      title: texts[2 * i]!,
      description: texts[2 * i + 1]!,
      startTime: instantOf(row.start_timestamp) ?? parseGuideTime(start, zone),
      endTime: instantOf(row.stop_timestamp) ?? parseGuideTime(end, zone),
    };
  });
}

/**
 * Parses "2026-05-01 20:00:00" or seconds since 1970. A time without a zone is read in the provider's zone if
 * that is known, otherwise in the device's.
 */
export function parseGuideTime(text: string | null, zone: ServerZone | null = null) {
  if (text === null || text === '') return null;
  if (/^\d+$/.test(text)) return instantOf(text);
  const written = text.trim().replace(' ', 'T');
  const isPlain = /T[\d:.]+$/.test(written);
  const time = Date.parse(isPlain && zone ? `${written}Z` : written);
  if (Number.isNaN(time)) return null;
  return new Date(isPlain && zone ? zone(time) : time);
}

/** Returns how much of the programme has aired, from 0 to 1. */
export function airingProgress({ startTime, endTime }: Programme, now = Date.now()) {
  if (!startTime || !endTime || now < startTime.getTime()) return 0;
  if (now > endTime.getTime()) return 1;
  const total = Math.floor((endTime.getTime() - startTime.getTime()) / 1000);
  return total > 0 ? Math.floor((now - startTime.getTime()) / 1000) / total : 0;
}

const LATEST_S = 99_999_999_999;
/**
 * Reads seconds or milliseconds since 1970. Returns null for 0 as well, which
 * servers send for an unknown time.
 */
function instantOf(value: unknown) {
  const number = wholeNumberOf(value) || Number.NaN;
  const time = new Date(number > LATEST_S ? number : number * 1000);
  return Number.isNaN(time.getTime()) ? null : time;
}
