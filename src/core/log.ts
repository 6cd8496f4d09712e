import { maskAddresses } from './net/mask_address.ts';

/** Receives every log line. */
export type LogSink = (line: string) => void;

// The one thing that all applications of a process share: a log line belongs to nobody.
let sink: LogSink | null = null;

/** Null discards all lines, as at the start. */
export function setLogSink(next: LogSink | null) {
  sink = next;
}

/** A logger that names the part that speaks: `[Explorer] …`. Addresses lose what nobody should read. */
export const createLog =
  (part: string) =>
  (...args: unknown[]) =>
    sink?.(maskAddresses(`[${part}] ${args.join(' ')}`));
