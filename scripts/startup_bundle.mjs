// Measures the script that has to load before the splash, and names the pages that do not belong in it.
import { readFileSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { pathToFileURL } from 'node:url';
import { current } from './build.mjs';

const REPORT = 'startup_bundle.json';
const PAGE = /^src\/features\/.*_(screen|page|sheet|panel|dialog)\.tsx$/;

/** A Vite plugin. Start-up is the entry, `open_application.tsx`, and all that the two import statically. */
export function startupBundle() {
  return {
    name: 'startup-bundle',
    writeBundle({ dir }, bundle) {
      const isRoot = ({ isEntry, moduleIds }) =>
        isEntry || moduleIds?.some((id) => id.endsWith('src/app/open_application.tsx'));
      const chunks = new Set(Object.values(bundle).filter(isRoot));
      for (const { imports } of chunks)
        for (const name of imports) if (bundle[name]) chunks.add(bundle[name]);
      const kilobytes = Math.round([...chunks].reduce((sum, { code }) => sum + code.length, 0) / 1000);
      const files = [...chunks].flatMap(({ moduleIds }) => moduleIds.map((id) => relative('.', id)));
      // The pages that browser tests build use the same configuration.
      if (!files.includes('src/app/main.ts')) return;
      const pages = files.filter((file) => PAGE.test(file));
      writeFileSync(join(dir, '..', REPORT), JSON.stringify({ kilobytes, pages, files }, null, 1));
      console.log(`Start-up bundle: ${kilobytes} kB of script`);
      for (const page of pages) console.warn(complaint(page));
    },
  };
}

const complaint = (page) => `${page} is in the start-up bundle. Export it lazily: see src/app/README.md.`;

// `npm test` runs this after the build.
if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const { pages } = JSON.parse(readFileSync(join(current, REPORT), 'utf8'));
  for (const page of pages) console.error(complaint(page));
  process.exitCode = pages.length ? 1 : 0;
}
