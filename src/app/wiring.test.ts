import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { servicesHook } from '#kit/services_context.ts';
import { mergeUnique } from './merge_unique.ts';

// The type check of `npm test` fails if either of these ever compiles.
// @ts-expect-error: nobody builds this service
servicesHook<{ readonly teleporter: object }>();
// @ts-expect-error: this one is built, but with another type
servicesHook<{ readonly playlists: string }>();

it('refuses two builders or places of the same name', () => {
  expect(mergeUnique('the tab', { a: { live: 1 }, b: undefined, c: { films: 2 } })).toEqual({
    live: 1,
    films: 2,
  });
  expect(() => mergeUnique('the tab', { a: { live: 1 }, b: { live: 2 } })).toThrow(
    'a and b both define the tab "live"',
  );
});

/** Put together here, so that the check does not take the samples below for imports of this file. */
const from = (path: string) => `from '${path}';`;

it.each([
  ['an earlier feature', 'features/downloads/a.ts', `import { x } ${from('#features/live')}`, null],
  ['a later feature', 'features/live/a.ts', `import { x } ${from('#features/downloads')}`, 'may not import'],
  ['its types', 'features/live/a.ts', `import type { X } ${from('#features/downloads')}`, 'may not import'],
  ['past an index', 'features/downloads/a.ts', `import { x } ${from('../live/b.ts')}`, 'may not import'],
  [
    'services without builders',
    'app/services/a.ts',
    'interface Services extends Many {} export default {} satisfies Builders<Few>;',
    'but builds Few',
  ],
])('checks imports and wiring: %s', async (_, file, source, fault) => {
  const root = mkdtempSync(join(tmpdir(), 'rooms-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  for (const folder of ['host', 'local-services', dirname(`src/${file}`)])
    mkdirSync(join(root, folder), { recursive: true });
  writeFileSync(join(root, 'src', file), source);
  const { checkRooms } = await import(new URL('../../scripts/rooms.mjs', import.meta.url).href);
  expect(checkRooms(root)).toEqual(fault ? [expect.stringContaining(fault)] : []);
});
