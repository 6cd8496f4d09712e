import { Failure } from '#platform/contract.ts';
import { toFileFailure } from '../files/file_failures.ts';
import { reportBug } from '../report_bug.ts';

/**
 * For a start that fails because of a folder, a disk or a port. Anything else is a bug
 * and keeps its stack trace.
 */
export function endWithSentence(error: NodeJS.ErrnoException & { port?: number }): never {
  const failure = toFileFailure(error);
  const place = error.path ?? (error.port && `port ${error.port}`);
  if (!(failure instanceof Failure)) reportBug(error);
  else console.error(`Korvello cannot start: ${failure.message}${place ? ` (${place})` : ''}.`);
  process.exit(1);
}
