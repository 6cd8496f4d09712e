import { logLine } from '#text/log_line.ts';

/** Prints an error that should never happen. The host keeps running. */
export const reportBug = (error: unknown) => console.error(logLine('Host', error));
