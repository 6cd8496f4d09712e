import { maskAddresses } from './net/mask_address.ts';

/** Receives every log line. */
export type LogSink = (line: string) => void;

// The only state that all application instances in a process share.
let sink: LogSink | null = null;

/**
 * Null discards all lines, as at the start: the application writes no log. To read it while you look for a
 * fault, call `setLogSink(console.debug)` in `src/app/main.ts`.
 */
export function setLogSink(next: LogSink | null) {
  sink = next;
}

/** Creates a logger that prefixes its lines, as in `[Explorer] …`, and masks addresses. */
export const createLog =
  (part: string) =>
  (...args: unknown[]) =>
    sink?.(maskAddresses(`[${part}] ${args.join(' ')}`));
