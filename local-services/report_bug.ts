import { logLine } from '#text/log_line.ts';

/** Prints an error that should never happen. The services keep running. */
export const reportBug = (...things: unknown[]) => console.error(logLine('Services', ...things));
