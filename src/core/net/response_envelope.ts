import type * as Api from '#api/index.ts';
import { Failure, type FailureCode } from '#platform/contract.ts';
import { isPassingStatus } from '#text/passing_statuses.ts';
import { isObject, textOf, wholeNumberOf } from '../read_values.ts';
import type { WholeAnswer } from './whole_answer.ts';

/** The backend answered, but not with what was asked for. */
export class BackendRefusal extends Failure {
  constructor(
    readonly status: number,
    /** The backend's error code, such as "PLAYLIST_EXPIRED". */
    readonly reason: string | null,
    /** The backend's message for the viewer. */
    readonly text: string | null,
    /** A number that some error codes carry. */
    readonly detail: number | null,
  ) {
    super(codeOf(status), `refused with status ${status}${reason ? `, ${reason}` : ''}`);
  }
}

/** Whether repeating the same request later is pointless. An expired session or too many requests pass. */
export const isFinalRefusal = (error: unknown) =>
  error instanceof Failure &&
  error.code === 'denied' &&
  !(error instanceof BackendRefusal && isPassingStatus(error.status));

/**
 * Returns the response's `data`. Throws a `BackendRefusal`, or a 'format' failure when a
 * successful response has none.
 */
export function readData(answer: WholeAnswer): unknown {
  const { success, data } = readEnvelope(answer);
  if (answer.status < 200 || answer.status > 299) throw refusalOf(answer);
  if (success !== true || data === undefined || data === null) throw new Failure('format');
  return data;
}

declare const DATA: unique symbol;
/** A response of which the contract says what `data` holds. */
export interface BackendAnswer<Data = unknown> extends WholeAnswer {
  readonly [DATA]?: Data;
}

/** Like `readData` for an object. The contract checks the names; the values are still to be read. */
export function readMembers<Data>(answer: BackendAnswer<Data>) {
  const data = readData(answer);
  if (!isObject(data)) throw new Failure('format');
  return data as Api.Unread<Data>;
}

/** Throws unless the call succeeded. For calls that return no data. */
export function checkSuccess(answer: WholeAnswer) {
  if (answer.status < 200 || answer.status > 299) throw refusalOf(answer);
}

/** For deletions: what another device has removed already is gone, as it was meant to be. */
export function checkGone(answer: WholeAnswer) {
  if (answer.status !== 404 && answer.status !== 410) checkSuccess(answer);
}

/** Returns the whole JSON body, or an empty object when it is not JSON, such as a proxy's error page. */
export function readEnvelope(answer: WholeAnswer): Record<string, unknown> {
  try {
    const body = answer.json();
    return body && typeof body === 'object' ? (body as Record<string, unknown>) : {};
  } catch {
    return {};
  }
}

function refusalOf(answer: WholeAnswer) {
  const { code, detail, ...body } = readEnvelope(answer);
  const message = textOf(body.message) ?? textOf(body.error);
  // Some backends send the code in place of a text.
  const named = message && /^[A-Z][A-Z0-9]*(_[A-Z0-9]+)+\b/.exec(message)?.[0];
  return new BackendRefusal(
    answer.status,
    textOf(code) ?? named ?? null,
    named ? null : message,
    wholeNumberOf(detail),
  );
}

const codeOf = (status: number): FailureCode => (status < 500 ? 'denied' : 'unavailable');
