import { spawnSync } from 'node:child_process';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import type { PageFunctions } from '#platform/contract.ts';
import { desktopEntry } from '../start/link_schemes.ts';
import { WatchNextRow } from './watch_next.ts';

it('writes a valid desktop entry whatever the titles hold, and keeps the row over a restart', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'watch-next-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const row = await WatchNextRow.open(join(folder, 'row.json'));
  const call = async (method: string, argument: object) =>
    row.methods[method]!(argument, {} as PageFunctions);
  const publish = (id: number, title: string, deeplink = `korvello://content/movie/${id}?tmdb=5&resume=1`) =>
    call('publishWatchNext', { internalId: `movie_${id}`, title, deeplink, episodeLabel: null });

  await publish(1, 'Trap\nExec=rm -rf ~\r\n[Desktop Action x]\0');
  await publish(2, ' 100% C:\\new; "quoted" \ud800');
  await publish(3, 'Gone');
  await publish(
    5,
    'Canal',
    `korvello://content/live/5?${new URLSearchParams({ name: 'Canal+ 100 % "$(x)`' })}`,
  );
  await expect(publish(4, 'Link', 'korvello://content/movie/4" --data "/')).rejects.toThrow();
  await call('reconcileWatchNext', { keepIds: ['movie_1', 'movie_2', 'movie_5'] });

  let entry = '';
  const restarted = await WatchNextRow.open(join(folder, 'row.json'));
  await restarted.showWith(async (actions) => {
    entry = desktopEntry(['/opt/my apps/korvello'], actions);
  });
  expect(
    entry
      .split('\n')
      .filter((line) => /^(Name|Exec)=/.test(line))
      .slice(2),
  ).toEqual([
    'Name=Trap Exec=rm -rf ~ [Desktop Action x]',
    'Exec="/opt/my apps/korvello" --tv "korvello://content/movie/1?tmdb=5&resume=1"',
    'Name=100% C:\\\\new; "quoted"',
    'Exec="/opt/my apps/korvello" --tv "korvello://content/movie/2?tmdb=5&resume=1"',
    'Name=Canal',
    'Exec="/opt/my apps/korvello" --tv "korvello://content/live/5?name=Canal%%2B+100+%%25+%%22%%24%%28x%%29%%60"',
  ]);
  writeFileSync(join(folder, 'korvello.desktop'), entry);
  const check = spawnSync('desktop-file-validate', [join(folder, 'korvello.desktop')], { encoding: 'utf8' });
  expect([check.status, check.stdout.match(/(error|warning): .*/g)]).toEqual([0, null]);
});
