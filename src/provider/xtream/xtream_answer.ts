import { joinBytes } from '#core/join_bytes.ts';
import { elementsOf } from '#core/json_elements.ts';
import { decodeText, headerOf, WholeAnswer } from '#core/net/whole_answer.ts';
import { isObject, textOf } from '#core/read_values.ts';
import { TimeSlices } from '#core/time_slices.ts';
import type { HttpHead } from '#platform/contract.ts';
import { isRefusal } from '#text/provider_agents.ts';

/** Some servers still log such accounts in, and then answer every request with the account. */
const ENDED = /^(expired|banned|disabled)$/i;

/** "refused" concerns the request, and "ended" the account. */
export type XtreamAnswer = { kind: 'ok'; value: unknown } | { kind: 'refused' | 'ended' | 'unusable' };

/** Servers refuse an account by status, or with status 200 and an account that may not log in. */
export function readXtreamAnswer(answer: WholeAnswer): XtreamAnswer {
  const { status } = answer;
  if (isRefusal(status) || status === 401) return { kind: 'refused' };
  if (status !== 200) return { kind: 'unusable' };
  try {
    const value = answer.json();
    const account = isObject(value) ? value.user_info : null;
    const isRefused =
      isObject(account) && (Number(account.auth ?? 1) === 0 || ENDED.test(textOf(account.status) ?? ''));
    return isRefused ? { kind: 'ended' } : { kind: 'ok', value };
  } catch {
    // Pages of errors and advertisements come with status 200, too.
    return { kind: 'unusable' };
  }
}

/** Like `readXtreamAnswer` for a long list, whose rows are passed to `take` while they arrive. */
export async function readXtreamList(
  head: HttpHead,
  body: AsyncGenerator<Uint8Array>,
  take: (rows: readonly unknown[]) => void,
) {
  const { value: first = new Uint8Array() } = await body.next();
  const isList = head.status === 200 && /^\s*\[/.test(decodeText(first.subarray(0, 64)));
  // An account that may not log in gets an object, but so does a list whose row numbers have gaps.
  if (!isList) {
    const pieces = [first];
    for await (const piece of body) pieces.push(piece);
    const read = readXtreamAnswer(new WholeAnswer(head, joinBytes(pieces)));
    if (read.kind !== 'ok' || !isObject(read.value)) return read.kind;
    const rows = Object.values(read.value);
    // An object without rows is no empty list, but a message.
    if (rows.length > 0 && !rows.some(isObject)) return 'unusable';
    take(rows);
    return 'ok';
  }
  async function* whole() {
    yield first;
    yield* body;
  }
  const slices = new TimeSlices();
  const contentType = headerOf(head.headers, 'content-type');
  try {
    for await (const rows of elementsOf(whole(), (bytes) => decodeText(bytes, contentType))) {
      take(rows);
      // The next piece is only requested between two tasks.
      await slices.rest();
    }
    return 'ok';
  } catch (error) {
    if (error instanceof SyntaxError) return 'unusable';
    throw error;
  }
}
