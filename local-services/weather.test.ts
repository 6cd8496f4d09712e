import { Hono } from 'hono';
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { listen } from './listen.ts';
import { Weather } from './weather.ts';

const weather = new Weather();
const app = new Hono().use(weather.over).get('/films', (context) => context.text('x'.repeat(1000)));
let server: Awaited<ReturnType<typeof listen>>;
beforeAll(async () => {
  server = await listen(app);
});
afterAll(() => server.close());
beforeEach(() => weather.clear());

const ask = (path = '/films', signal?: AbortSignal) =>
  fetch(server.address + path, { signal: signal ?? null });

it('hits only the calls it was made for, and only so often', async () => {
  weather.on('page=2', { status: 503, times: 1 });
  expect((await ask()).status).toBe(200);
  expect((await ask('/films?page=2')).status).toBe(503);
  expect((await ask('/films?page=2')).status).toBe(200);
});

it('refuses what exceeds a limit', async () => {
  weather.on('/films', { mostIn10s: 2 });
  weather.on('/films', { status: 404, times: 1 });
  const answers = [await ask(), await ask(), await ask()];
  expect(answers.map(({ status }) => status)).toEqual([404, 200, 429]);
});

it('holds an answer until it is released, and says when the call has come', async () => {
  const answer = weather.hold('/films', { status: 404, times: 1 });
  const asked = [ask(), ask()];
  await answer.arrived;
  expect((await Promise.race(asked)).status).toBe(200);
  answer.release();
  expect((await Promise.all(asked)).map(({ status }) => status).sort()).toEqual([200, 404]);
});

it.each([
  ['garbage', { body: '<html' }, '<html'],
  ['half an answer', { cutAfterBytes: 500 }, 'TypeError'],
  ['a closed connection', { reset: true }, 'TypeError'],
])('answers with %s', async (_, storm, result) => {
  weather.on('/films', storm);
  const answer = ask().then((response) => response.text());
  expect(await answer.catch((error: Error) => error.name)).toBe(result);
});

it.each([
  ['without an answer', { silent: true }],
  ['with a late answer', { lateMs: 60_000 }],
])('lets a call wait %s', async (_, storm) => {
  weather.on('/films', storm);
  await expect(ask('/films', AbortSignal.timeout(300))).rejects.toMatchObject({ name: 'TimeoutError' });
});
