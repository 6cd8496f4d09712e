import type { DeviceCalls, LaunchFacts } from '#platform/contract.ts';
import { logLine } from '#text/log_line.ts';

/** Receives every log line. */
export type LogSink = (line: string) => void;

// The only state that all application instances in a process share.
let sink: LogSink | null = null;
let host: Pick<DeviceCalls, 'print'> | null = null;

/** Null discards all lines, as at the start: they cost nothing unless somebody reads them. */
export function setLogSink(next: LogSink | null) {
  sink = next;
}

/** From now on the host prints what goes wrong, and the log if it was started with one. */
export function connectLog(connected: Pick<DeviceCalls, 'print'>, launch: Promise<LaunchFacts>) {
  host = connected;
  launch.then(
    ({ isLogged }) => isLogged && setLogSink((line) => connected.print(line, false)),
    () => {}, // Nobody could print either.
  );
}

/** Creates a logger for this part of the application. `logLine` leaves out logins. */
export const createLog =
  (part: string) =>
  (...things: unknown[]) =>
    sink?.(logLine(part, ...things));

/** Prints a line with the host, or in the browser's console while there is none. */
export function printBug(line: string) {
  if (host) host.print(line, true);
  else console.error(line);
}
