import { expect, it } from 'vitest';
import { jsonRows } from './json_rows.ts';

const countRows = async (body: string) => {
  let count = 0;
  for await (const rows of jsonRows(new Blob([body]).stream())) count += rows.length;
  return count;
};

it.each([
  ['a list', '[{"id":1},{"id":2,"more":[{}]}]', 2],
  ['a list whose row numbers have gaps', '{"3":{"id":1}}', 1],
  ['an empty list', '[]', 0],
  ['an empty list of some servers', 'false', 0],
])('reads %s', async (_, body, count) => {
  expect(await countRows(body)).toBe(count);
});

it.each(['[{"id":1},{"id"', '<html>Error</html>', ''])('rejects "%s"', async (body) => {
  await expect(countRows(body)).rejects.toThrow('incomplete');
});
