import { randomBytes, randomUUID } from 'node:crypto';
import { HOUR_MS } from '../durations.ts';
import { listOf, recordOf, textOf, trimmedTextOf } from '../unknown.ts';
import { missing } from './calls.ts';
import { Refused } from './refused.ts';
import { bodyOf, created, routes } from './routes.ts';

interface Handoff {
  code: string;
  source: string;
  context: object;
  expiresAt: string;
}
interface StoredFeedback {
  id: string;
  createdAt: string;
  attachmentCount: number;
}

/** Three pictures of 1600 × 1600 pixels that do not compress. */
export const LARGEST_FEEDBACK_BYTES = 32_000_000;
const KEPT = 100;
/** Pictures are large, so only the latest feedback that has any keeps them. */
const KEPT_WITH_ATTACHMENTS = 5;
const MOST_ATTACHMENTS = 3;
const MOST_PER_HOUR = 10;
const KEPT_HANDOFFS = 10;

/** Feedback from viewers. The embedded backend only stores it with the account. */
export function feedbackRoutes() {
  return routes()
    .post('/feedback', async (context) => {
      const form = await context.req.formData().catch(() => missing('payload'));
      const payload = recordOf(readJson(textOf(form.get('payload')) ?? missing('payload')));
      const files = form.getAll('attachments');
      if (files.length > MOST_ATTACHMENTS) missing('attachments');
      const pictures = await Promise.all(files.map(readAttachment));
      const { household } = context.var;
      const record = {
        id: randomUUID(),
        source: textOf(payload.source) ?? missing('source'),
        kind: textOf(payload.kind) ?? missing('kind'),
        reasons: listOf(payload.reasons).map(String),
        message: textOf(payload.message) ?? null,
        wantsReply: payload.wantsReply === true,
        context: recordOf(payload.context),
        handoff: household
          .list<Handoff>('feedback-handoffs')
          .find(({ code, expiresAt }) => code === payload.handoffCode && Date.parse(expiresAt) > Date.now()),
        attachmentCount: pictures.length,
        createdAt: new Date().toISOString(),
      };
      const earlier = household.list<StoredFeedback>('feedback');
      if (
        earlier.filter(({ createdAt }) => Date.now() - Date.parse(createdAt) < HOUR_MS).length >=
        MOST_PER_HOUR
      )
        throw new Refused(429, 'Too much feedback', { code: 'RATE_LIMITED' });

      const all = [record, ...earlier].slice(0, KEPT);
      const kept = all.filter(({ attachmentCount }) => attachmentCount > 0).slice(0, KEPT_WITH_ATTACHMENTS);
      await Promise.all([
        household.put('feedback', all),
        ...pictures.map((picture, index) =>
          household.put(`feedback-attachment/${record.id}/${index}`, picture),
        ),
        household.removeFrom('feedback-attachment/', (name) => !kept.some(({ id }) => name.includes(id))),
      ]);
      return created(context, { id: record.id });
    })
    .post('/feedback/handoff', async (context) => {
      const body = await bodyOf(context);
      const { household } = context.var;
      const handoff: Handoff = {
        code: randomBytes(4).toString('hex').toUpperCase(),
        source: trimmedTextOf(body.source) ?? missing('source'),
        context: recordOf(body.context),
        expiresAt: new Date(Date.now() + HOUR_MS).toISOString(),
      };
      await household.put(
        'feedback-handoffs',
        [handoff, ...household.list('feedback-handoffs')].slice(0, KEPT_HANDOFFS),
      );
      const { code, expiresAt } = handoff;
      // No phone can reach a page on this machine's loopback, so the code holds the application's own link.
      return created(context, { code, url: `korvello://feedback?code=${code}`, expiresAt });
    });
}

async function readAttachment(file: string | Blob) {
  if (typeof file === 'string') missing('attachments');
  return Buffer.from(await file.arrayBuffer()).toString('base64');
}

function readJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return missing('payload');
  }
}
