import { createReadStream } from 'node:fs';
import { appendFile, lstat, mkdir, readdir, rename, rm, statfs, utimes, writeFile } from 'node:fs/promises';
import { dirname, join, normalize } from 'node:path';
import { Failure, type FileCalls, type FileFacts, type FilePath } from '../../src/platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';

const OWNER_ONLY = { mode: 0o600 };

/** Files of the application, and no others. */
export function createFiles(folders: Folders): Ability<FileCalls> {
  function pathOf(path: string) {
    const [folder = '', ...rest] = normalize(path).split('/');
    const root = folder !== 'own' && folders[folder as keyof Folders];
    if (!root || rest.length === 0) throw new Failure('address', `no file of ours: ${path}`);
    return join(root, ...rest);
  }
  async function factsOf(path: FilePath): Promise<FileFacts | null> {
    const facts = await lstat(pathOf(path)).catch(() => null);
    return facts && { path, isFolder: facts.isDirectory(), bytes: facts.size, modifiedAt: facts.mtimeMs };
  }
  return {
    connect: ({ answers }) => ({
      fileRead: (id, path, from = 0) =>
        answers.start(id, async (signal) => {
          const facts = await factsOf(path);
          if (!facts) throw new Failure('unavailable', `no file ${path}`);
          const body = createReadStream(pathOf(path), { start: from, signal, highWaterMark: 2 ** 20 });
          return { ...facts, body };
        }),
      async fileWrite(path, bytes, { append = false } = {}) {
        const target = pathOf(path);
        await mkdir(dirname(target), { recursive: true, mode: 0o700 });
        if (append) return appendFile(target, bytes, OWNER_ONLY);
        await writeFile(`${target}.new`, bytes, { ...OWNER_ONLY, flush: true });
        await rename(`${target}.new`, target);
      },
      fileMove: (from, to) => rename(pathOf(from), pathOf(to)),
      fileDelete: (path) => rm(pathOf(path), { recursive: true, force: true }),
      fileFacts: factsOf,
      async fileList(folder, { deep = false } = {}) {
        const names = await readdir(pathOf(folder), { recursive: deep }).catch(() => []);
        const facts = await Promise.all(names.map((name) => factsOf(`${folder}/${name}` as FilePath)));
        return facts.filter((one) => one !== null);
      },
      fileTouch: (path, modifiedAt) => utimes(pathOf(path), modifiedAt / 1000, modifiedAt / 1000),
      async fileFreeBytes(folder) {
        const { bavail, bsize } = await statfs(folders[folder]);
        return bavail * bsize;
      },
    }),
  };
}
