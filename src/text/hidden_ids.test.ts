import { expect, it } from 'vitest';
import { type HiddenCategory, HiddenIds, joined, withNumbers, withOwnEntries } from './hidden_ids.ts';

const LIST = [
  { id: 'hd', name: 'FR ACTION HD' },
  { id: '4k', name: 'FR ACTION 4K' },
  { id: 'kids', name: 'FR KIDS' },
  { id: 'a', name: '' },
  { id: '0', name: 'Others', isUnnamed: true },
];
const named = (name: string | null, ...ids: string[]): HiddenCategory => ({ name, ids });

it.each<[string, readonly HiddenCategory[], string[]]>([
  ['a category with all of its name, whatever its number was', [named('FR ACTION', 'kids')], ['hd', '4k']],
  ['a number that no list has named, with its whole category', [named(null, 'hd')], ['hd', '4k']],
  [
    'a renamed category where the list lacks its first name',
    [{ ...named('ACTION'), renamed: 'FR KIDS' }],
    ['kids'],
  ],
  [
    'only the first name where the list has both',
    [{ ...named('FR ACTION'), renamed: 'FR KIDS' }],
    ['hd', '4k'],
  ],
  ['nothing by a name that the list lacks', [named('HORROR', 'kids')], []],
  ['the category without a name by its number', [named(null, '0')], ['0']],
  ['the same when the viewer saw it under another name', [named('Autres', '0')], ['0']],
])('hides %s', (_, hidden, expected) => {
  const ids = HiddenIds.inList(hidden, LIST);
  expect(['hd', '4k', 'kids', 'a', '0'].filter((id) => ids.hides([id]))).toEqual(expected);
});

it('goes by the numbers until the names are known, and takes over what a device without names has changed', () => {
  const hidden = [named('HORROR', '5'), named('WAR', '8')];
  expect([...HiddenIds.inList(hidden, []).ids]).toEqual(['5', '8']);
  expect(withNumbers(hidden, ['5', '8'], ['8', '9'])).toEqual([named('WAR', '8'), named(null, '9')]);
  expect(withNumbers(hidden, ['5', '8'], ['5', '8'])).toEqual(hidden);
});

it('writes a new name as a category of its own, and reads the two as one', () => {
  const hidden = [named('WAR', '8'), { ...named('HORROR', '5'), renamed: 'TERROR' }, named(null, '9')];
  const rows = [
    named('WAR', '8'),
    { ...named('HORROR'), renamed: 'TERROR' },
    named(null, '9'),
    named('TERROR', '5'),
  ];
  expect(withOwnEntries(hidden)).toEqual(rows);
  for (const each of [rows, rows.toReversed()]) {
    expect(joined(each)).toHaveLength(3);
    expect(joined(each)).toEqual(expect.arrayContaining(hidden));
  }
});
