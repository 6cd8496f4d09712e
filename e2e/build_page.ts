import { resolve } from 'node:path';
import { build } from 'vite';
import { dist } from '../scripts/build.mjs';

/**
 * Builds a page of a folder here or in `bench`, like the application and beside it: the same host serves it, under the
 * name of the folder.
 */
export async function buildPage(folder: `${'e2e' | 'bench'}/${string}`) {
  const name = folder.slice(folder.indexOf('/') + 1);
  await build({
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
}
