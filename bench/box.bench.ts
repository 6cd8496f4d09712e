/*
 * Times writing and reading one large value in the host's box against writing and parsing the same
 * rows as plain JSON in a file. Both stores are filled once before the loop, so a read finds data
 * whichever order the works are drawn in. The four works then run in turn and collect their times
 * by name, and the medians are reported in pairs once the host is disposed.
 */
import { readFile, rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { createTestPlatform } from '#host/testing/platform.ts';
import { report } from './report.ts';

const ROWS = 100_000;
const TIMES = 30;

const rows = Array.from({ length: ROWS }, (_, index) => ({
  stream_id: index,
  name: `Channel number ${index} HD`,
  stream_icon: `http://images.example/${index}.png`,
  category_id: String(index % 50),
  added: 1_700_000_000 + index,
}));

const host = await createTestPlatform();
const box = await host.boxes.open('bench', new Uint8Array(32));
const path = join(host.folders.cache, 'plain.json');
const works = {
  write: () => box.put('rows', rows),
  plainWrite: async () => {
    await writeFile(`${path}.new`, JSON.stringify(rows), { mode: 0o600 });
    // The rename puts the finished file in place in one step, so the path never holds half of the
    // JSON.
    await rename(`${path}.new`, path);
  },
  read: () => box.get('rows'),
  plainRead: async () => JSON.parse(await readFile(path, 'utf8')),
};
await works.write();
await works.plainWrite();
type Work = keyof typeof works;
const times: Record<Work, number[]> = { write: [], plainWrite: [], read: [], plainRead: [] };
// In a new order each time, because each also clears the memory that the one before it has left.
for (let time = 0; time < TIMES; time++) {
  // Each name draws its number once, before the sort, so that the comparisons stay consistent with
  // one another.
  const order = (Object.keys(works) as Work[]).map((name) => ({ name, at: Math.random() }));
  for (const { name } of order.sort((a, b) => a.at - b.at)) {
    const start = performance.now();
    await works[name]();
    times[name].push(performance.now() - start);
  }
}
await host.dispose();

/**
 * Sorts the recorded times in place. With 30 times it takes index 15, the upper of the two middle
 * values.
 */
const middle = (name: Work) => times[name].sort((a, b) => a - b)[Math.floor(TIMES / 2)]!;
for (const [what, ours, plain] of [
  ['Writing a value of 100,000 rows into the box', 'write', 'plainWrite'],
  ['Reading it', 'read', 'plainRead'],
] as const) {
  report({
    what,
    value: middle(ours),
    unit: 'ms',
    yardstick: { what: 'plain JSON in a file', value: middle(plain) },
    goal: 'on par',
  });
}
