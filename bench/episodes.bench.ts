/*
 * Compares how long the watch page needs to show a picture after a change of episode or version
 * with libmpv opening the same address by itself. The page opens a series whose addresses all lead
 * to one clip, told apart by their query. For each kind of change, both sides take turns: the page
 * switches, settles, and then libmpv alone opens what the page has just opened, from the same
 * position.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { SIZE, startAlone } from './libmpv_alone.ts';
import { report } from './report.ts';

const TIMES = 11;

/**
 * Sorts a copy, so the caller's order of times is kept. Eleven times give index 5, the exact
 * middle.
 */
const middle = (numbers: number[]) => [...numbers].sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

const host = await HostProcess.start();
await buildPage('e2e/support/watch_page');
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: SIZE });
await page.goto(host.address);
await page.goto(`${host.origin}/watch_page/index.html`);
await page.waitForFunction(() => 'watch' in globalThis);
// One episode more than there are runs: playback begins with the first, and each of the eleven
// runs moves on by one, ending at the twelfth.
await page.evaluate((count) => {
  const episodes = Array.from({ length: count }, (_, at) => ({
    id: `${at}`,
    season: 1,
    episodeNum: at + 1,
    title: '',
  }));
  // Exactly two versions with the ids 0 and 1, which the switch below relies on to go back and
  // forth.
  const versions = [0, 1].map((id) => ({
    id,
    quality: 'HD',
    qualityKnown: true,
    isBackup: false,
    label: '',
    rank: id,
    containerExtension: 'mkv',
  }));
  watch.open({
    kind: 'episode',
    seriesId: '1',
    streamUrl: watch.clip,
    seasonEpisodes: episodes as never,
    resolveEpisodeUrl: async ({ id }) => `${watch.clip}?episode=${id}`,
    versions,
    versionStreamId: 0,
    resolveVersionUrl: async (streamId) => `${watch.clip}?version=${streamId}`,
  });
}, TIMES + 1);

/** Returns the milliseconds from the viewer's press to the picture, and what was opened. */
const switchTo = (what: 'episode' | 'version') =>
  page.evaluate(async (kind) => {
    const { parts, view } = watch.page;
    // Read before the press, while the old version still plays, so that libmpv alone can start
    // from the same point. A new episode starts at 0.
    const startSeconds = kind === 'episode' ? 0 : parts.resume.positionSeconds;
    const begin = performance.now();
    // The handler is in place before the press, so even a very quick picture is caught.
    const picture = new Promise<number>((resolve) => {
      watch.onPicture = () => resolve(performance.now() - begin);
    });
    if (kind === 'episode') void parts.episodes.playNext();
    else void parts.versions.switchStreamVersion(view.versions[1 - view.versionStreamId!]!);
    return { ms: await picture, address: watch.page.address, startSeconds };
  }, what);
/**
 * A switch should start from steady playback, so this waits until the video is ready and no intro
 * is showing.
 */
const untilSettled = () =>
  page.waitForFunction(() => watch.page?.view.isVideoReady && !watch.page.view.intro);

const alone = startAlone({ isLive: false });
for (const [what, name] of [
  ['episode', 'the next episode'],
  ['version', 'a version switch'],
] as const) {
  const ours: number[] = [];
  const theirs: number[] = [];
  // In turn, so that other work on this machine slows both alike.
  for (let time = 0; time < TIMES; time++) {
    await untilSettled();
    const { ms, address, startSeconds } = await switchTo(what);
    ours.push(ms);
    // The page has to be done with its own switch first, or its work would slow the libmpv run.
    await untilSettled();
    const begin = performance.now();
    await alone.open(address, startSeconds);
    theirs.push(performance.now() - begin);
    // Stops the second player and pauses, so that its playback and clean-up do not weigh on the
    // page's next switch.
    alone.stop();
    await wait(500);
  }
  report({
    what: `Picture after ${name}`,
    value: middle(ours),
    unit: 'ms',
    goal: 'at most 150 ms more',
    yardstick: { what: 'libmpv alone', value: middle(theirs) },
  });
}
await alone.close();
await browser.close();
await host.dispose();
process.exit();
