export const HOUR_S = 3600;
const START = 'hour|';

/**
 * What is on a channel within an hour, or comes next. Those of all channels are one record, because a search would take a
 * second to read the record of each channel.
 */
export interface HourProgramme {
  channel: string;
  title: string;
  /** Seconds since 1970. */
  start: number;
  stop: number;
}

/** Names the hour of a time, in seconds since 1970, among a guide's records. */
export const hourRecord = (time: number) => START + Math.floor(time / HOUR_S);

export const isHourRecord = (name: string) => name.startsWith(START);

export function inHourOf(
  time: number,
  channel: string,
  programmes: readonly Omit<HourProgramme, 'channel'>[],
) {
  const begin = time - (time % HOUR_S);
  const coming = programmes.filter(({ stop }) => stop > begin);
  const next = coming.findIndex(({ start }) => start >= begin + HOUR_S);
  const shown = next < 0 ? coming : coming.slice(0, next + 1);
  return shown.map(({ title, start, stop }): HourProgramme => ({ channel, title, start, stop }));
}
