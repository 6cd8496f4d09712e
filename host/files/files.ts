import { rmSync, type Stats } from 'node:fs';
import { cp, lstat, lutimes, mkdir, open, readdir, rename, rm } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { Readable } from 'node:stream';
import { Failure, type FileCalls, type FileFacts, type FilePath, FOLDERS } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';
import { withFileFailures } from './file_failures.ts';
import { OwnPaths } from './own_paths.ts';
import { replaceFile } from './replace_file.ts';

const PIECE_BYTES = 2 ** 20;

/** Gives pages access to the application's own folders only. */
export function createFiles(folders: Folders): Ability<FileCalls> {
  const paths = new OwnPaths(folders);
  // Removes the unfinished files that a killed host left behind.
  for (const folder of FOLDERS) rmSync(paths.unfinishedOf(folder), { recursive: true, force: true });
  const inTurn = createTurns();
  const underWay = new Set<Promise<unknown>>();

  async function factsOf(path: FilePath): Promise<FileFacts | null> {
    const facts = await lstat(await paths.locate(path)).catch(orMissing);
    return facts ? toFacts(path, facts) : null;
  }

  async function list(folder: FilePath, place: string, deep: boolean): Promise<FileFacts[]> {
    const names = (await readdir(place).catch(orMissing)) ?? [];
    const found = names.map(async (name): Promise<FileFacts[]> => {
      const path = `${folder}/${name}` as FilePath;
      // A file may have been deleted since the folder was listed.
      const facts = paths.isUnfinished(path) ? null : await lstat(join(place, name)).catch(orMissing);
      if (!facts) return [];
      const within = deep && facts.isDirectory() ? await list(path, join(place, name), true) : [];
      return [toFacts(path, facts), ...within];
    });
    return (await Promise.all(found)).flat();
  }

  return {
    connect({ answers }) {
      const calls = withFileFailures<FileCalls>({
        fileRead: (id, path, from = 0) =>
          answers.start(id, async (signal) => {
            const file = await open(await paths.locateContent(path));
            const facts = await file.stat();
            if (facts.isFile() && from < facts.size) {
              // Stops at the present size even if the file grows, because the reader relies on that size.
              const part = { start: from, end: facts.size - 1, highWaterMark: PIECE_BYTES, signal };
              const body = file.createReadStream(part);
              // The reader gets errors from `body`. This listener covers a page that has already closed.
              body.on('error', () => {});
              return { ...toFacts(path, facts), body };
            }
            await file.close();
            if (!facts.isFile()) throw new Failure('address', `not a file: ${path}`);
            return { ...toFacts(path, facts), body: Readable.from([]) };
          }),
        fileWrite: (path, bytes, options = {}) =>
          inTurn(path, async () => {
            if (options.append) await appendWhole(await paths.locateContent(path), bytes);
            else await replaceFile(await paths.locate(path), bytes, paths.unfinishedOf(path));
          }),
        async fileMove(from, to) {
          const [source, place] = [await paths.locate(from), await paths.locate(to)];
          await mkdir(dirname(place), { recursive: true, mode: 0o700 });
          await rename(source, place).catch(async (error) => {
            if (error.code !== 'EXDEV') throw error;
            // A move to another disk is a copy, which is completed on that disk
            // before it is renamed into place.
            const copy = join(paths.unfinishedOf(to), crypto.randomUUID());
            await cp(source, copy, { recursive: true, preserveTimestamps: true });
            await rename(copy, place);
            await rm(source, { recursive: true });
          });
        },
        fileDelete: async (path) => rm(await paths.locate(path), { recursive: true, force: true }),
        fileFacts: factsOf,
        async fileList(folder, { deep = false } = {}) {
          const isRoot = FOLDERS.some((name) => folder === `${name}/`);
          const place = isRoot ? paths.rootOf(folder) : await paths.locateContent(folder);
          return list((isRoot ? folder.slice(0, -1) : folder) as FilePath, place, deep);
        },
        fileTouch: async (path, modifiedAt) =>
          lutimes(await paths.locate(path), modifiedAt / 1000, modifiedAt / 1000),
      });
      return noteIn(underWay, calls);
    },
    /** Resolves when nothing is written any more. */
    async close() {
      while (underWay.size > 0) await Promise.all(underWay);
    },
  };
}

/** Keeps each call in `underWay` until it has ended, well or not. */
function noteIn<Calls extends object>(underWay: Set<Promise<unknown>>, calls: Calls): Calls {
  const noted = Object.entries(calls).map(([name, call]) => [
    name,
    (...given: unknown[]) => {
      const work: Promise<unknown> = call(...given);
      const ended = work.then(
        () => {},
        () => {},
      );
      underWay.add(ended);
      void ended.then(() => underWay.delete(ended));
      return work;
    },
  ]);
  return Object.fromEntries(noted);
}

function toFacts(path: FilePath, facts: Stats): FileFacts {
  return { path, isFolder: facts.isDirectory(), bytes: facts.size, modifiedAt: facts.mtimeMs };
}

function orMissing(error: NodeJS.ErrnoException) {
  if (error.code !== 'ENOENT') throw error;
  return null;
}

/** Appends all bytes or none, so that a retry cannot write a part twice. */
async function appendWhole(place: string, bytes: Uint8Array) {
  await mkdir(dirname(place), { recursive: true, mode: 0o700 });
  const file = await open(place, 'a', 0o600);
  try {
    const { size } = await file.stat();
    await file.writeFile(bytes).catch(async (error) => {
      await file.truncate(size);
      throw error;
    });
  } finally {
    await file.close();
  }
}

/** Serialises the writes to each file. Otherwise a small write could overtake a large one. */
function createTurns() {
  const last = new Map<string, Promise<void>>();
  return (path: string, work: () => Promise<void>) => {
    const turn = (last.get(path) ?? Promise.resolve()).then(work);
    const done = turn
      .catch(() => {})
      .then(() => {
        if (last.get(path) === done) last.delete(path);
      });
    last.set(path, done);
    return turn;
  };
}
