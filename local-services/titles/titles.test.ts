import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { expect, it } from 'vitest';
import { film, isReleased, series } from '../world.ts';
import { motifOf } from './motifs.ts';
import { pictureRoutes } from './pictures.ts';
import { titleRoutes } from './routes.ts';

const titles = titleRoutes('key');
async function ask(path: string) {
  const answer = await titles.request(`${path}${path.includes('?') ? '&' : '?'}api_key=key`);
  // biome-ignore lint/suspicious/noExplicitAny: tests look into answers of all forms
  return { status: answer.status, ...((await answer.json()) as any) };
}

it('finds a title by a name in another language, without its accents', async () => {
  const wanted = series(0); // "El jardín tras la lluvia"
  const query = encodeURIComponent(wanted.names.es.replace('í', 'i'));
  const { results } = await ask(`/search/tv?query=${query}&language=fr-FR`);
  expect(results[0]).toMatchObject({ id: wanted.tmdbId, name: wanted.names.fr });
  const both = await ask(`/search/multi?query=${query}&language=fr-FR`);
  expect(both.results).toContainEqual(expect.objectContaining({ id: wanted.tmdbId, media_type: 'tv' }));
});

it('tells of a film, its people and what else they played in', async () => {
  const { tmdbId, names } = film(12);
  const whole = await ask(`/movie/${tmdbId}?append_to_response=credits&language=pt-BR`);
  expect(whole.title).toBe(names.pt);
  const person = await ask(`/person/${whole.credits.cast[0].id}?append_to_response=combined_credits`);
  expect(person.combined_credits.cast.map((title: { id: number }) => title.id)).toContain(tmdbId);
});

it('has no rating yet for a film that is still to come', async () => {
  const coming = Array.from({ length: 100 }, (_, index) => film(index)).find((title) => !isReleased(title))!;
  expect(await ask(`/movie/${coming.tmdbId}`)).toMatchObject({ vote_average: 0, vote_count: 0 });
});

it.each([
  ['/movie/1', 404],
  ['/tv/x/season/1', 404],
  ['/person/-3', 404],
  ['/collection/0.5', 404],
  ['/search/movie?query=', 200],
  ['/movie/top_rated?page=-1', 200],
])('answers %s with %i', async (path, status) => expect((await ask(path)).status).toBe(status));

it('asks for its key', async () => {
  expect((await titles.request('/movie/top_rated')).status).toBe(401);
});

it.each(['f3p.jpg', 'f3pxx.jpg', 'named/3/2010/Inception.jpg', 's1b.jpg', 'f3l.png', 'a7.jpg', 'c2.png'])(
  'draws %s as wide as asked',
  async (name) => {
    const answer = await pictureRoutes().request(`/t/p/w185/${name}`);
    const { format, width } = await sharp(await answer.arrayBuffer()).metadata();
    expect([format, width]).toEqual([name.endsWith('jpg') ? 'jpeg' : 'png', 185]);
  },
);

it.each([
  ['films', film],
  ['series', series],
])('draws neighbouring %s differently, unless they belong together', (_, titleAt) => {
  for (let index = 0; index < 100; index++) {
    const [one, next] = [titleAt(index), titleAt(index + 1)];
    if (one.collectionId === null || one.collectionId !== next.collectionId)
      expect(motifOf(one)).not.toBe(motifOf(next));
  }
});

it('draws a picture that is asked for twice at once, also when it keeps them', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'korvello-pictures-'));
  const pictures = pictureRoutes(folder);
  const answers = await Promise.all([1, 2, 3].map(() => pictures.request('/t/p/w185/f3p.jpg')));
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200]);
  await rm(folder, { recursive: true });
});
