// Checks the import rules and that there are no import cycles, and names each offending import.
import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path/posix';
import { pathToFileURL } from 'node:url';

const ROOMS = {
  'src/app/testing': ['src', 'host/testing', 'local-services'],
  'src/app': ['src', 'locales'],
  'src/features': ['src/ui', 'src/core', 'src/provider', 'src/text', 'src/api', 'src/platform'],
  'src/ui': ['src/core', 'src/platform'],
  'src/provider': ['src/text', 'src/core', 'src/api', 'src/platform'],
  'src/text': [],
  'src/core': ['src/text', 'src/api', 'src/platform'],
  'src/api': [],
  'src/platform': [],
  'host/main.ts': ['host', 'local-services', 'src/platform/contract.ts', 'src/text'],
  'host/testing': ['host', 'src/platform', 'src/text', 'local-services'],
  host: ['src/platform/contract.ts', 'src/text'],
  'local-services': ['src/text', 'src/api', 'host/requests'],
};
/** Each feature may import only those before it, types included. */
const FEATURES =
  `preferences profiles engagement playlists metadata catalogue player live library downloads posters
  launcher channel_health monitoring agenda collections people titles browse mood search home notifications
  settings me accounts onboarding`.split(/\s+/);
const ALIASES = Object.entries(
  JSON.parse(readFileSync(new URL('../package.json', import.meta.url), 'utf8')).imports,
);
const IMPORT =
  /(?:^|[;}\s])(import|export)\s(?:(type)\s)?[^'";]*?from\s*'([.#][^']+)'|(?:import\s*\(?|new URL\((?=[^)]*\.ts'))\s*'([.#][^']+)'/g;
/**
 * Many types of the contract share their name with one of the page, such as `Film`, so they
 * are all written `Api.Film`.
 */
const API_IMPORT = /import type \* as Api from '#api\/index\.ts'/;
/**
 * A `gallery` folder holds what only the gallery shows. The application itself opens
 * nothing there but its page.
 */
const GALLERY_PAGE = 'src/app/gallery/gallery_page.tsx';
const mayImportGallery = (file) => /\/gallery\/|\/examples\.tsx$|\.test\.tsx?$/.test(file);
const within = (file, folder) => file === folder || file.startsWith(`${folder}/`);
const featureRank = (file) => FEATURES.indexOf(/^src\/features\/([^/]+)/.exec(file)?.[1]);

/** The file that an import names, by a relative path or through the `imports` of package.json. */
function resolveImport(file, specifier) {
  const alias = ALIASES.find(([pattern]) => specifier.startsWith(pattern.slice(0, -1)));
  if (!alias) return join(dirname(file), specifier);
  const [pattern, target] = alias;
  return join(target.replace('*', specifier.slice(pattern.length - 1)));
}

/**
 * The compiler trusts `Services`, so whatever a file adds to it must be what the file's
 * builders are checked against.
 */
function unbuiltServices(file, source) {
  if (!within(file, 'src/app/services')) return [];
  const declared = /interface Services extends ([^{]+?) \{\}/.exec(source)?.[1];
  const built = /satisfies Builders<([^;]+)>;/.exec(source)?.[1];
  return declared === built ? [] : [`${file}: declares the services ${declared}, but builds ${built}`];
}

export function checkRooms(root) {
  const faults = [];
  const graph = new Map();
  for (const folder of ['src', 'host', 'local-services'])
    for (const name of readdirSync(join(root, folder), { recursive: true })) {
      const file = join(folder, name);
      if (!/\.tsx?$/.test(file)) continue;
      const room = Object.keys(ROOMS).find((r) => within(file, r));
      const feature = /^src\/features\/[^/]+/.exec(file)?.[0];
      const isTest = /\.test\.tsx?$/.test(file);
      const open = [
        ...(ROOMS[room] ?? []),
        ...(isTest ? ['host', 'local-services', 'src/platform', 'src/app/testing'] : []),
      ];
      if (feature && featureRank(file) < 0)
        faults.push(`${feature} is missing from FEATURES in scripts/rooms.mjs`);
      const next = [];
      graph.set(file, next);
      const source = readFileSync(join(root, file), 'utf8');
      faults.push(...unbuiltServices(file, source));
      for (const [statement, , type, from, plain] of source.matchAll(IMPORT)) {
        const to = resolveImport(file, from ?? plain);
        if (within(to, 'src/api') && room !== 'src/api' && !API_IMPORT.test(statement))
          faults.push(`${file}: the contract is imported as "import type * as Api from '#api/index.ts'"`);
        if (/\/gallery\//.test(to) && to !== GALLERY_PAGE && !mayImportGallery(file))
          faults.push(`${file}: only examples and tests may import ${to}`);
        // Lazy pages may open each other: a dynamic import runs after both modules have loaded. The
        // page's types may refer to each other as well, but those of the services may not, so that each
        // of their files can be read alone.
        if ((!type || room === 'local-services') && !/^import\s*\(/.test(statement)) next.push(to);
        const allowed = feature
          ? within(to, feature) ||
            ((isTest
              ? /^src\/features\/[^/]+\/(index\.ts$|testing\/)/
              : /^src\/features\/[^/]+\/index\.ts$/
            ).test(to) &&
              featureRank(to) < featureRank(file))
          : room && within(to, room);
        if (allowed || open.some((r) => within(to, r))) continue;
        faults.push(`${file}: ${feature ?? room} may not import ${to}`);
      }
    }
  if (faults.length) return [...new Set(faults)];
  /** Shortest way from one file to another. */
  const way = (from, to) => {
    const before = new Map([[from, '']]);
    for (const file of before.keys())
      for (const next of graph.get(file) ?? []) if (!before.has(next)) before.set(next, file);
    const path = [];
    for (let file = to; file; file = before.get(file)) path.unshift(file);
    return path;
  };
  const state = new Map();
  const walk = (file) => {
    state.set(file, 'open');
    for (const to of graph.get(file) ?? [])
      if (state.get(to) === 'open') faults.push(`import cycle: ${[...way(to, file), to].join(' → ')}`);
      else if (!state.has(to)) walk(to);
    state.set(file, 'done');
  };
  for (const file of graph.keys()) if (!state.has(file)) walk(file);
  return faults;
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  const faults = checkRooms('.').sort((a, b) => a.length - b.length);
  for (const fault of faults.slice(0, 10)) console.error(fault);
  process.exitCode = faults.length ? 1 : 0;
}
