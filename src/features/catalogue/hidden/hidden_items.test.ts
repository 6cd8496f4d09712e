import { expect, it } from 'vitest';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import type { Category } from '#provider/catalogue/records.ts';
import { HiddenIds } from '#text/hidden_ids.ts';
import { HiddenItems } from './hidden_items.ts';

const CATEGORIES: readonly Category[] = [
  { id: 'en', name: 'EN FILMS' },
  { id: 'fr,fr4k', name: 'FR FILMS' },
  { id: 'new', name: 'NEW' },
  { id: 'xxx,xxx4k', name: 'ADULT' },
];

const hide = (categories: readonly Category[], ...ids: string[]) =>
  new HiddenItems(
    HiddenIds.inList(
      ids.map((id) => ({ name: null, ids: [id] })),
      categories,
    ),
  );

/** The film or channel that these rows of a provider make, each in a category. */
const itemOf = (kind: 'movie' | 'channel', categories: readonly string[], isAdult = false) =>
  groupRows(
    kind,
    categories.map((category_id, at) => ({
      stream_id: at + 1,
      name: kind === 'movie' ? 'Dune' : 'Arena',
      category_id,
      is_adult: isAdult ? 1 : 0,
    })),
  )[0]!;

it.each<[rows: string[], hidden: string[], film: boolean, channel: boolean]>([
  [['en'], [], false, false],
  [['en'], ['en'], true, true],
  [['en'], ['fr'], false, false],
  [[''], ['en'], false, false],
  // One row of a language or quality does not take the film out of the others.
  [['fr', 'en'], ['fr'], false, false],
  [['fr', 'en'], ['fr', 'en'], true, true],
  // The provider files one row under two categories.
  [['fr,en'], ['fr'], false, false],
  [['fr,en'], ['fr', 'en'], true, true],
  // A merged category is hidden whole, with what the provider has added since.
  [['fr4k'], ['fr'], true, true],
  [['fr4k', 'en'], ['fr'], false, false],
  // What is for adults stays hidden although it is listed elsewhere as well.
  [['new', 'xxx'], ['xxx'], true, true],
  [['new,xxx4k'], ['xxx'], true, true],
  [['new', 'xxx'], ['fr'], false, false],
])('in %j, with %j hidden, a film is hidden: %s, a channel: %s', (rows, ids, film, channel) => {
  const hidden = hide(CATEGORIES, ...ids);
  expect([hidden.hides(itemOf('movie', rows)), hidden.hides(itemOf('channel', rows))]).toEqual([
    film,
    channel,
  ]);
});

it('hides a film that is marked for adults with any of its categories', () => {
  const hidden = hide(CATEGORIES, 'fr');
  expect(hidden.hides(itemOf('movie', ['new', 'fr'], true))).toBe(true);
});

it('hides a film with any of its categories until their names are known', () => {
  expect(hide([], 'xxx').hides(itemOf('movie', ['new', 'xxx']))).toBe(true);
});

it('offers no hidden version, but for the one that is being watched', () => {
  const [film] = groupRows('movie', [
    { stream_id: 1, name: 'FR - Dune 4K', category_id: 'fr4k' },
    { stream_id: 2, name: 'EN - Dune HD', category_id: 'en' },
    { stream_id: 3, name: 'EN - Dune SD', category_id: 'en' },
  ]);
  const hidden = hide(CATEGORIES, 'fr');
  const offered = (ownId?: number) => {
    const { id: streamId, versions, rawNames } = hidden.offered(film!, ownId);
    return [streamId, versions.map((version) => version.id), rawNames];
  };
  expect(offered()).toEqual([1, [2, 3], ['EN - Dune HD', 'EN - Dune SD']]);
  expect(offered(1)).toEqual([1, [1, 2, 3], film!.rawNames]);
  expect(hide(CATEGORIES, 'new').offered(film!)).toBe(film);
  // The provider also files its 4K version under a visible category.
  const [filedTwice] = groupRows('movie', [
    { stream_id: 1, name: 'Dune 4K', category_id: 'fr', category_ids: ['fr', 'new'] },
    { stream_id: 2, name: 'Dune HD', category_id: 'en' },
  ]);
  expect(hidden.offered(filedTwice!)).toBe(filedTwice);
});
