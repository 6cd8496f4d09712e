import { expect, it } from 'vitest';
import { elementsOf } from './json_elements.ts';

const long = 'é'.repeat(50_000);

async function elementsIn(text: string, pieceBytes: number) {
  const bytes = new TextEncoder().encode(text);
  async function* arrive() {
    for (let at = 0; at < bytes.length; at += pieceBytes) yield bytes.subarray(at, at + pieceBytes);
  }
  const found = [];
  for await (const elements of elementsOf(arrive(), (piece) => new TextDecoder().decode(piece)))
    found.push(...(elements as unknown[]));
  return found;
}

it.each([
  ['nothing', []],
  ['one', [{ id: 1 }]],
  ['long texts', Array.from({ length: 9 }, (_, id) => ({ id, long }))],
  [
    'their own ends inside',
    [{ long, deep: [{ long }, { long }, { long }] }, { text: `${long}},{${long}` }, { id: 3 }],
  ],
  ['no objects', [1, 'a', null, [long], [long]]],
])('finds all elements of a list with %s', async (_, list) => {
  for (const text of [JSON.stringify(list), `\ufeff ${JSON.stringify(list, null, 2)}\n`])
    for (const pieceBytes of [999, 2 ** 20]) expect(await elementsIn(text, pieceBytes)).toEqual(list);
});

it('fails where the list is broken', async () => {
  const text = JSON.stringify(Array.from({ length: 9 }, () => ({ long })));
  for (const broken of [text.slice(0, -1), text.replace('},{', '},,{'), `${text}]`, ''])
    await expect(elementsIn(broken, 2 ** 20)).rejects.toThrow(SyntaxError);
});
