import { expect, it } from 'vitest';
import { elementsOf } from './json_elements.ts';

const long = 'x'.repeat(50_000);

it.each([
  ['nothing', []],
  ['one', [{ id: 1 }]],
  ['long texts', Array.from({ length: 9 }, (_, id) => ({ id, long }))],
  [
    'their own ends inside',
    [{ long, deep: [{ long }, { long }, { long }] }, { text: `${long}},{${long}` }, { id: 3 }],
  ],
  ['no objects', [1, 'a', null, [long], [long]]],
])('finds all elements of a list with %s', (_, list) => {
  for (const text of [JSON.stringify(list), `\ufeff ${JSON.stringify(list, null, 2)}\n`])
    expect([...elementsOf(text)].flat()).toEqual(list);
});

it('fails where the list is broken', () => {
  const text = JSON.stringify(Array.from({ length: 9 }, () => ({ long })));
  for (const broken of [text.slice(0, -1), text.replace('},{', '},,{'), `${text}]`])
    expect(() => [...elementsOf(broken)]).toThrow(SyntaxError);
});
