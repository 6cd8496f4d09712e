import { expect, it, onTestFinished, vi } from 'vitest';
import { FilmDatabase } from './film_database.ts';

it.each([
  ['is silent', () => Promise.reject(new Error('no answer'))],
  ['refuses all', async () => new Response(null, { status: 429 })],
])('asks a server that %s for those in front only, and not for each that waits', async (_, answer) => {
  const ask = vi.fn(answer);
  vi.stubGlobal('fetch', ask);
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockImplementation(() => AbortSignal.abort());
  onTestFinished(() => {
    vi.unstubAllGlobals();
    timeout.mockRestore();
  });
  const films = new FilmDatabase(() => ({ url: 'http://films.example', imagesUrl: '', key: '' }));
  const requests = Array.from({ length: 20 }, (_, id) => films.get(`/movie/${id}`, {}, () => null));
  const outcomes = await Promise.allSettled(requests);
  expect(new Set(outcomes.map(({ status }) => status))).toEqual(new Set(['rejected']));
  expect(ask).toHaveBeenCalledTimes(8);
});
