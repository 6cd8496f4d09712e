import { resolve } from 'node:path';
import { build } from 'vite';
import { dist } from '../../scripts/build.mjs';

/** Builds a page with as many players as a test wants, like the application and beside it: the same host serves it. */
export async function buildPlayerPage() {
  await build({
    root: import.meta.dirname,
    configFile: resolve('vite.config.ts'),
    base: '/player_page/',
    logLevel: 'error',
    build: {
      outDir: resolve(dist, 'page/player_page'),
      emptyOutDir: true,
      rolldownOptions: { input: resolve(import.meta.dirname, 'index.html') },
    },
  });
}
