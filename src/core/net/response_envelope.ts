import { Failure, type FailureCode } from '#platform/contract.ts';
import type { WholeAnswer } from './whole_answer.ts';

/** The backend answered, but not with what was asked for. */
export class BackendRefusal extends Failure {
  constructor(
    readonly status: number,
    /** In capitals: "PLAYLIST_EXPIRED". */
    readonly reason: string | null,
    /** Its own words for the viewer. */
    readonly text: string | null,
    /** A number that belongs to the reason. */
    readonly detail: number | null,
  ) {
    super(codeOf(status), `refused with status ${status}${reason ? `, ${reason}` : ''}`);
  }
}

/** The data of an answer; fails with a `BackendRefusal`, or with 'format' when a good status brings none. */
export function readData(answer: WholeAnswer): unknown {
  const { success, data } = readEnvelope(answer);
  if (answer.status < 200 || answer.status > 299) throw refusalOf(answer);
  if (success !== true || data === undefined || data === null) throw new Failure('format');
  return data;
}

/** For calls of which only the success counts. */
export function checkSuccess(answer: WholeAnswer) {
  if (answer.status < 200 || answer.status > 299) throw refusalOf(answer);
}

/** All members; empty for a page that is no JSON, as proxies send them. */
export function readEnvelope(answer: WholeAnswer): Record<string, unknown> {
  try {
    const body = answer.json();
    return body && typeof body === 'object' ? (body as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

function refusalOf(answer: WholeAnswer) {
  const { code, message, error, detail } = readEnvelope(answer);
  return new BackendRefusal(
    answer.status,
    textOf(code),
    textOf(message) ?? textOf(error),
    wholeNumberOf(detail),
  );
}

const codeOf = (status: number): FailureCode => (status < 500 ? 'denied' : 'unavailable');
const textOf = (value: unknown) => (typeof value === 'string' && value !== '' ? value : null);
const wholeNumberOf = (value: unknown) => (/^-?\d+$/.test(String(value)) ? Number(value) : null);
