import { Failure } from '#platform/contract.ts';
import { logLine } from '#text/log_line.ts';
import { printBug } from '../log.ts';

/**
 * Returns an expected failure (offline, refused, cancelled) as it is. Anything else is a
 * bug and is reported first.
 */
export function toFailure(error: unknown): Failure {
  if (error instanceof Failure) return error;
  reportBug(error);
  return new Failure('other', String(error));
}

/** For work that may fail without harm: `save().catch(ignoreExpectedFailure)`. Bugs are still reported. */
export function ignoreExpectedFailure(error: unknown): undefined {
  if (!(error instanceof Failure)) reportBug(error);
}

/** The same for work whose result may be missing: `load().catch(orNull)`. */
export const orNull = (error: unknown) => ignoreExpectedFailure(error) ?? null;

/** Shows an error that should never happen where the application was started. The application keeps running. */
export const reportBug = (error: unknown) => printBug(logLine('Page', error));
