// Runs every `bench/NAME.bench.ts`, or those whose names are given: `npm run bench -- door start`.
import { spawnSync } from 'node:child_process';
import { readdirSync } from 'node:fs';
import { install, libmpv, packages } from './ready.mjs';

packages({ forTests: true }) || process.exit(1);
libmpv();
// Makes the film that the downloads are measured beside.
if (spawnSync('ffmpeg', ['-version']).error)
  install('ffmpeg for its measurements', 'ffmpeg') || process.exit(1);
const { default: build } = await import('./build.mjs');
await build();

const wanted = process.argv.slice(2);
const files = readdirSync('bench').filter((name) => name.endsWith('.bench.ts'));
const typescript = new URL('./ts.mjs', import.meta.url).href;
const failed = [];
for (const file of files.sort()) {
  if (wanted.length > 0 && !wanted.some((name) => file.startsWith(name))) continue;
  console.log(`\n${file.replace('.bench.ts', '')}`);
  // One after the other, each in a process of its own: they would slow each other down.
  const { status } = spawnSync(process.execPath, ['--import', typescript, `bench/${file}`], {
    stdio: 'inherit',
    env: { ...process.env, NODE_ENV: 'production' },
  });
  if (status !== 0) failed.push(file);
}
if (failed.length > 0) console.error(`\nThese broke off: ${failed.join(', ')}`);
process.exit(failed.length > 0 ? 1 : 0);
