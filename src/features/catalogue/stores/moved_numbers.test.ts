import { expect, it, vi } from 'vitest';
import { filmsOf, openFilms } from '../testing/title_stores.ts';

const film = (stream_id: number, name: string, tmdb_id?: number) => ({ stream_id, name, tmdb_id });

it.each([
  ['exchanges two numbers', [film(1, 'Coast'), film(2, 'Arena')], { 1: 2, 2: 1 }],
  ['gives the number of a film that has gone to another', [film(1, 'Canal'), film(2, 'Coast')], { 1: null }],
  ['takes a film out, perhaps for a while', [film(2, 'Coast')], {}],
  ['gives all films new numbers', [film(8, 'Arena'), film(9, 'Coast')], { 1: 8, 2: 9 }],
  ['writes a name in another way', [film(1, 'ARENA HD'), film(2, '|EN| Coast')], {}],
  [
    'has a namesake under the old number',
    [film(1, 'Arena', 50), film(2, 'Coast'), film(3, 'Arena', 40)],
    { 1: 3 },
  ],
  [
    'gives the number of a version to another one of the same film',
    [film(1, 'Arena 4K', 40), film(2, 'Coast'), film(3, 'Arena', 40)],
    { 1: 3 },
  ],
])('says what the kept numbers mean when the provider %s', async (_, rows, expected) => {
  const { films, parts } = await openFilms(film(1, 'Arena', 40), film(2, 'Coast'));
  const { items: former } = films;
  const kept = () => [1, 2].flatMap((id) => films.keptNumber(id) ?? []);
  const before = kept();
  const heard: unknown[] = [];
  films.followNumbers({ kept, onMoved: (moved) => heard.push(moved) });
  films.subscribe(() => films.items !== former && !heard.includes('screen') && heard.push('screen'));

  const items = filmsOf(...rows);
  vi.spyOn(parts.sources, 'fetchItems').mockResolvedValue({ items, stagedFile: null } as never);
  await films.loadItems({ force: true });
  const moved = new Map(Object.entries(expected).map(([id, now]) => [Number(id), now]));
  expect(await films.moved(before)).toEqual(moved);
  expect(heard).toEqual(moved.size > 0 ? [moved, 'screen'] : ['screen']);
});
