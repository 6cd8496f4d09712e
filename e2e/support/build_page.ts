import { access, mkdir, rm, writeFile } from 'node:fs/promises';
import { basename, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { build } from 'vite';
import { dist } from '../../scripts/build.mjs';

type PageFolder = `${'e2e' | 'bench'}/${string}`;

/**
 * Builds a page of a folder here or in `bench`, like the application and beside it: the same host serves it, under the
 * name of the folder. The workers of one run share what the first of them builds.
 */
export async function buildPage(folder: PageFolder) {
  const name = basename(folder);
  // The parent's process id identifies the test run, because all workers share it.
  const claim = resolve(dist, 'pages_built', `${name}-${process.ppid}`);
  const isBuilt = () =>
    access(`${claim}/done`).then(
      () => true,
      () => false,
    );
  await mkdir(resolve(dist, 'pages_built'), { recursive: true });
  while (!(await isBuilt())) {
    const isOurs = await mkdir(claim).then(
      () => true,
      () => false,
    );
    if (!isOurs) {
      await wait(100);
      continue;
    }
    try {
      await buildNow(folder, name);
      await writeFile(`${claim}/done`, '');
    } catch (error) {
      await rm(claim, { recursive: true });
      throw error;
    }
  }
}

const buildNow = (folder: PageFolder, name: string) =>
  build({
    root: resolve(folder),
    configFile: resolve('vite.config.ts'),
    base: `/${name}/`,
    logLevel: 'error',
    build: {
      outDir: resolve(dist, 'page', name),
      emptyOutDir: true,
      rolldownOptions: { input: resolve(folder, 'index.html') },
    },
  });
