import { resolve } from 'node:path';
import { build } from 'vite';
import { dist } from '../../scripts/build.mjs';

/** Builds a page that reads and writes long lists, like the application and beside it: the same host serves it. */
export async function buildListsPage() {
  await build({
    root: import.meta.dirname,
    configFile: resolve('vite.config.ts'),
    base: '/lists_page/',
    logLevel: 'error',
    build: {
      outDir: resolve(dist, 'page/lists_page'),
      emptyOutDir: true,
      rolldownOptions: { input: resolve(import.meta.dirname, 'index.html') },
    },
  });
}
