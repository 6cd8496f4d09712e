import { Hono } from 'hono';
import { listOf, recordOf, textOf } from '../unknown.ts';
import { answer, missing, type SignedIn } from './calls.ts';

const KEPT = 100;

/** Feedback from viewers. The embedded backend only stores it with the account. */
export function feedbackRoutes() {
  return new Hono<SignedIn>().post('/feedback', async (context) => {
    const form = await context.req.parseBody().catch(() => missing('payload'));
    const payload = recordOf(readJson(textOf(form.payload) ?? missing('payload')));
    const record = {
      source: textOf(payload.source) ?? missing('source'),
      kind: textOf(payload.kind) ?? missing('kind'),
      reasons: listOf(payload.reasons).map(String),
      message: textOf(payload.message) ?? null,
      context: recordOf(payload.context),
      createdAt: new Date().toISOString(),
    };
    const { household } = context.var;
    await household.put('feedback', [record, ...household.list('feedback')].slice(0, KEPT));
    return answer(context, {}, 201);
  });
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return missing('payload');
  }
}
