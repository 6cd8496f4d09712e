import { access, mkdir, readdir, rm, writeFile } from 'node:fs/promises';
import { dirname, resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { build } from 'vite';
import { current } from '../../scripts/build.mjs';

type PageFolder = `${'e2e/support' | 'bench'}/${string}_page`;

/**
 * Builds a page of a folder here or in `bench`, like the application and beside it: the same host serves it,
 * under the name of the folder. Its neighbours are built with it, because they share nearly all of their
 * code. The workers of one run share what the first of them builds.
 */
export async function buildPage(folder: PageFolder) {
  const parent = dirname(folder);
  // The parent's process id identifies the test run, because all workers share it.
  const claim = resolve(current, 'pages_built', `${parent.replace('/', '_')}-${process.ppid}`);
  const isBuilt = () =>
    access(`${claim}/done`).then(
      () => true,
      () => false,
    );
  await mkdir(resolve(current, 'pages_built'), { recursive: true });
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
      await buildPagesOf(parent);
      await writeFile(`${claim}/done`, '');
    } catch (error) {
      await rm(claim, { recursive: true });
      throw error;
    }
  }
}

async function buildPagesOf(parent: string) {
  const pages = (await readdir(parent)).filter((name) => name.endsWith('_page'));
  await build({
    root: resolve(parent),
    configFile: resolve('vite.config.ts'),
    logLevel: 'error',
    build: {
      outDir: resolve(current, 'page'),
      assetsDir: `${parent.replace('/', '_')}_assets`,
      emptyOutDir: false,
      rolldownOptions: { input: pages.map((page) => resolve(parent, page, 'index.html')) },
    },
  });
}
