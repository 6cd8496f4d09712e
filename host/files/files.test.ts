import { mkdirSync, readdirSync, statSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { FilePath } from '#platform/contract.ts';
import { createTestPlatform } from '../testing/platform.ts';

let host: Awaited<ReturnType<typeof createTestPlatform>>;
beforeEach(async () => {
  host = await createTestPlatform();
});
afterEach(() => host.dispose());
const bytesOf = (text: string) => new TextEncoder().encode(text);
const readText = async (path: FilePath) => new TextDecoder().decode(await host.files.read(path));

it.each([
  '/etc/passwd',
  'cache',
  'cache/',
  'cache/..',
  'cache/../own/secrets.key',
  'cache/a/../../own/secrets.key',
  'cache//etc/passwd',
  'cache/./a',
  'own/secrets.key',
  'cachet/a',
  '__proto__/a',
  'cache/a\0b',
  'cache/way-out/secrets.key',
  'cache/way-out/new/file',
  'cache/.unfinished/a',
])('refuses %j', async (given) => {
  const { files, folders } = host;
  symlinkSync(folders.own, join(folders.cache, 'way-out'));
  await files.write('cache/ours', bytesOf('ours'));
  const path = given as FilePath;
  const refused = { code: 'address' };
  await expect(files.read(path)).rejects.toMatchObject(refused);
  await expect(files.write(path, bytesOf('x'))).rejects.toMatchObject(refused);
  await expect(files.write(path, bytesOf('x'), { append: true })).rejects.toMatchObject(refused);
  await expect(files.move(path, 'cache/b')).rejects.toMatchObject(refused);
  await expect(files.move('cache/ours', path)).rejects.toMatchObject(refused);
  await expect(files.delete(path)).rejects.toMatchObject(refused);
  await expect(files.facts(path)).rejects.toMatchObject(refused);
  await expect(files.touch(path, 0)).rejects.toMatchObject(refused);
  if (given !== 'cache/') await expect(files.list(path)).rejects.toMatchObject(refused);
  expect(readdirSync(folders.own)).not.toContain('new');
});

it('takes it that the page goes while a file is being opened', async () => {
  await host.files.write('cache/a', bytesOf('text'));
  // An unhandled rejection would fail the run.
  const opening = host.files.open('cache/a').catch(() => {});
  await host.stop();
  await opening;
});

it('ends what is being written before it closes', async () => {
  const writing = host.files.write('cache/a', bytesOf('x'.repeat(10_000_000)));
  await host.stop();
  expect(statSync(join(host.folders.cache, 'a')).size).toBe(10_000_000);
  await writing;
});

it('never follows a link', async () => {
  const { files, folders } = host;
  const outside = join(folders.own, 'outside');
  mkdirSync(outside);
  writeFileSync(join(outside, 'kept'), 'kept');
  mkdirSync(join(folders.cache, 'links'));
  symlinkSync(join(outside, 'kept'), join(folders.cache, 'links/link'));
  symlinkSync(outside, join(folders.cache, 'links/folder'));
  await expect(files.read('cache/links/link')).rejects.toMatchObject({ code: 'address' });
  await expect(files.write('cache/links/link', bytesOf('x'), { append: true })).rejects.toMatchObject({
    code: 'address',
  });
  await expect(files.list('cache/links/folder')).rejects.toMatchObject({ code: 'address' });
  expect((await files.list('cache/links', { deep: true })).map(({ path }) => path).sort()).toEqual([
    'cache/links/folder',
    'cache/links/link',
  ]);
  await files.touch('cache/links/link', 1000);
  await files.write('cache/links/link', bytesOf('a file now'));
  await files.delete('cache/links/folder');
  expect(await readText('cache/links/link')).toBe('a file now');
  expect(statSync(join(outside, 'kept'))).toMatchObject({ size: 4 });
  expect(statSync(join(outside, 'kept')).mtimeMs).not.toBe(1000);
});

it('writes, lists, moves and deletes files whatever their names', async () => {
  const { files, folders } = host;
  const names = [
    'été 1.json',
    'it\'s "x".srt',
    'a\\b',
    '-rf',
    '%2e%2e',
    'new\nline',
    '..hidden',
    `${'n'.repeat(251)}.mp4`,
  ];
  for (const name of names) await files.write(`support/deep/${name}`, bytesOf(name));
  const listed = await files.list('support/deep');
  expect(listed.map(({ path }) => path).sort()).toEqual(names.map((name) => `support/deep/${name}`).sort());
  for (const { path } of listed) expect(`support/deep/${await readText(path)}`).toBe(path);

  const path: FilePath = 'support/deep/-rf';
  await files.touch(path, 1_600_000_000_000);
  await files.move(path, 'cache/new/place');
  expect(await files.facts(path)).toBeNull();
  expect(await files.facts('cache/new/place')).toEqual({
    path: 'cache/new/place',
    isFolder: false,
    bytes: 3,
    modifiedAt: 1_600_000_000_000,
  });
  expect(statSync(join(folders.cache, 'new')).mode & 0o777).toBe(0o700);
  expect(statSync(join(folders.cache, 'new/place')).mode & 0o777).toBe(0o600);
  await files.delete('support/deep');
  await files.delete('support/deep');
  expect(await files.list('support/', { deep: true })).toEqual([]);
  await expect(files.read(path)).rejects.toMatchObject({ code: 'no-file' });
  await expect(files.read('cache/new')).rejects.toMatchObject({ code: 'address' });
  await expect(files.write('cache/new/place/below', bytesOf(''))).rejects.toMatchObject({ code: 'address' });
});

it('keeps the order of writes that nobody waited for', async () => {
  const { files } = host;
  void files.write('cache/list', new Uint8Array(20_000_000));
  void files.write('cache/list', bytesOf('new'));
  void files.write('cache/list', bytesOf(' and '), { append: true });
  await files.write('cache/list', bytesOf('more'), { append: true });
  expect(await readText('cache/list')).toBe('new and more');
});

it('replaces a large file, leaves nothing behind, and reads on from any place', async () => {
  const { files, folders } = host;
  await files.write('support/film', bytesOf('old'));
  const film = new Uint8Array(4_000_000).map((_, at) => at / 100_000);
  await files.write('support/film', film);
  expect(readdirSync(join(folders.support, '.unfinished'))).toEqual([]);
  expect(Buffer.from(film).equals(await files.read('support/film'))).toBe(true);
  const { body, bytes } = await files.open('support/film', 3_950_000);
  expect(bytes).toBe(4_000_000);
  const rest = await new Response(body).bytes();
  expect([rest.length, rest[0]]).toEqual([50_000, 39]);
  const { body: end } = await files.open('support/film', 4_000_000);
  expect(await new Response(end).text()).toBe('');
});
