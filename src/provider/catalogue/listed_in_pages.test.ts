/*
 * Checks that titles which arrive page by page end up as if all rows had come in one list, and
 * that held rows vanish once their category has come without them. Pages are made by `groupRows`,
 * as in real use, and merged by `withNewTitles`. `openList` keeps its film list and one `SentRows`
 * between calls, so the order in which a test adds its pages matters.
 */
import { expect, it } from 'vitest';
import { groupRows } from './group_rows.ts';
import { withNewTitles } from './listed_in_pages.ts';
import { SentRows } from './sent_rows.ts';

const film = (stream_id: number, name: string, category_id: string, more = {}) => ({
  stream_id,
  name,
  category_id,
  ...more,
});
const page = (...rows: ReturnType<typeof film>[]) => groupRows('movie', rows);
/**
 * A film in a single category has an empty `categoryIds`, which joins to "", so `||` falls back to
 * `categoryId`.
 */
const shown = (films: ReturnType<typeof page>) =>
  films.map(({ name, versions, categoryIds, categoryId }) => [
    name,
    versions.map(({ id }) => id).join(),
    categoryIds.join() || categoryId,
  ]);

it('makes one title of a film that is listed in several categories', () => {
  const first = page(film(1, 'Dune (2021) HD', 'a'), film(2, 'Joker', 'a'), film(3, 'Heat', 'a'));
  const second = page(film(4, 'Dune (2021) 4K', 'b'), film(2, 'Joker', 'b'), film(5, 'Dune (1984)', 'b'));
  const films = withNewTitles('movie', first, second);
  // The joined Dune keeps the place of the held one. Its year shows only now that the second page
  // has brought a namesake from 1984.
  expect(shown(films)).toEqual([
    ['Dune\u00a0(2021)', '4,1', 'a,b'],
    ['Joker', '2', 'a,b'],
    ['Heat', '3', 'a'],
    ['Dune\u00a0(1984)', '5', 'b'],
  ]);
  // Other titles stay as they are, and a page that comes again changes nothing.
  expect(films[2]).toBe(first[2]);
  expect(withNewTitles('movie', films, second)).toEqual(films);
  const whole = page(
    ...[film(1, 'Dune (2021) HD', 'a'), film(4, 'Dune (2021) 4K', 'b'), film(2, 'Joker', 'a')],
    ...[film(2, 'Joker', 'b'), film(3, 'Heat', 'a'), film(5, 'Dune (1984)', 'b')],
  );
  expect(films).toEqual(whole);
});

it('believes the record that came last', () => {
  const held = page(
    film(1, 'Jocker', 'a', { added: '5', stream_icon: 'old' }),
    film(2, 'Heat HD', 'a', { added: '6' }),
    film(3, 'Heat 4K', 'a', { added: '7' }),
  );
  // Film 1 has a new name but the same `added`, so it counts as renamed and keeps category "a"
  // beside "b". Film 3 differs in both, so its old row is dropped: "Heat" is left with id 2, and
  // "Alien" goes to the end because its former place is taken.
  const films = withNewTitles('movie', held, [
    ...page(film(1, 'Joker', 'b', { added: '5', stream_icon: 'new' })),
    ...page(film(3, 'Alien', 'b', { added: '9' })),
  ]);
  expect(shown(films)).toEqual([
    ['Joker', '1', 'a,b'],
    ['Heat', '2', 'a'],
    ['Alien', '3', 'b'],
  ]);
  expect(films[0]!.posterUrl).toBe('new');
});

it('does the same for series', () => {
  const series = (series_id: number, name: string, category_id: string) => ({ series_id, name, category_id });
  const held = groupRows('series', [series(1, 'FR - Dark', 'a')]);
  // The 4K row takes the lead and gives the id, while the category of the held row stays in front.
  const [dark, ...others] = withNewTitles('series', held, groupRows('series', [series(2, 'Dark 4K', 'b')]));
  expect(others).toEqual([]);
  expect(dark).toMatchObject({ id: 2, categoryIds: ['a', 'b'] });
});

/** A list held from earlier, and what it becomes with each page that the provider sends. */
function openList() {
  const sent = new SentRows();
  let films = page(
    film(1, 'Dune HD', 'a'),
    film(2, 'Joker', 'a'),
    film(3, 'Heat', 'a', { category_ids: ['a', 'b'] }),
    film(4, 'Alien', 'b'),
  );
  return {
    sent,
    // The page must be recorded in `sent` before the merge, which asks `sent` which held rows have
    // left. Each page belongs to category "a", so "Alien", held only in "b", is out of its reach.
    add(number: number, nextPage: number | null, total: number, ...rows: ReturnType<typeof film>[]) {
      const ids = rows.map(({ stream_id }) => stream_id);
      sent.addPage({ categoryId: 'a', page: number, nextPage, total, ids, items: page(...rows) });
      films = withNewTitles('movie', films, page(...rows), sent);
      return shown(films);
    },
  };
}

it('replaces what an answer covers, and nothing else', () => {
  const { sent, add } = openList();
  sent.beginRefresh();
  const others = [
    ['Joker', '2', 'a'],
    ['Heat', '3', 'a,b'],
    ['Alien', '4', 'b'],
  ];
  // The provider has replaced the file of "Dune HD". Another version, and a second film of that name, are new.
  const first = [film(11, 'Dune HD', 'a'), film(12, 'Dune 4K', 'a')];
  // Film 11 has the exact name of film 1 and takes its place; film 12 joins them and leads as 4K.
  // Page 2 is still to come, so the absence of "Joker" proves nothing yet.
  expect(add(1, 2, 3, ...first)).toEqual([['Dune', '12,11', 'a'], ...others]);
  // There is no next page, and the three ids sent match the total of 3. "Joker" was held only in
  // "a" and goes; "Heat" is also in "b" and stays there.
  expect(add(2, null, 3, film(13, 'Dune HD', 'a'))).toEqual([
    ['Dune', '12,11,13', 'a'],
    // The category has come whole without "Joker" and "Heat".
    ['Heat', '3', 'b'],
    ['Alien', '4', 'b'],
  ]);
});

it.each<[string, nextPage: number | null, total: number, ids: number[]]>([
  ['has further pages', 2, 9, [1]],
  ['was counted longer', null, 9, [1]],
  ['comes empty', null, 0, []],
])('keeps the titles of a category that %s', (_, nextPage, total, ids) => {
  // Each case leaves category "a" unproven: page 2 is announced, one id stands against a total of
  // 9, or no row came at all. All four held titles must therefore remain.
  const { add } = openList();
  expect(add(1, nextPage, total, ...ids.map((id) => film(id, 'Dune HD', 'a')))).toHaveLength(4);
});
