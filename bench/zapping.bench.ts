/*
 * Compares how fast the application shows a live channel with how fast libmpv does alone, first
 * for opening a channel, then for zapping from one to the next. Both take turns over channels of
 * their own, and medians are reported. Afterwards it zaps hundreds of times and reports the memory
 * of host, players and page against the measurement before. The steps share one page and one host,
 * so their order matters: the zaps need a channel that already plays.
 */
import { loadavg } from 'node:os';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Page } from '@playwright/test';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { signInHost } from '../e2e/support/sign_in.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { SIZE, startAlone } from './libmpv_alone.ts';
import { memoryOf } from './process_memory.ts';
import { report } from './report.ts';

const TIMES = 15;
/** Few enough that every channel's cached data exists before memory is compared. */
const CHANNELS = 20;
/**
 * Should be a multiple of 5, since memory is also reported after a fifth of the zaps: 500 gives a
 * report after 100 and another after the remaining 400.
 */
const MANY_ZAPS = Number(process.env.ZAPS ?? 500);

/**
 * Sorts a copy, so the caller's order stays. With 15 numbers it takes index 7, the median; the
 * list must not be empty.
 */
const middle = (numbers: number[]) => [...numbers].sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!;

async function timed(work: () => Promise<unknown>) {
  const begin = performance.now();
  await work();
  return performance.now() - begin;
}

/** Milliseconds from the viewer's press to the picture. */
const openChannel = (page: Page, at: number, isZap: boolean) =>
  page.evaluate(
    async ([index, zaps]) => {
      const { liveTv, liveTuner } = watch.services;
      const channel = liveTv.channels[index]!;
      const begin = performance.now();
      // The callback is in place before the channel is switched, so that even an immediate picture
      // is noticed.
      const picture = new Promise<number>((resolve, reject) => {
        watch.onPicture = () => resolve(performance.now() - begin);
        // After 30 seconds without a picture the error tells the view and the engine's state. Once
        // the picture has come, this late rejection has no effect.
        setTimeout(
          () => reject(new Error(JSON.stringify([watch.page.view, watch.page.engine.state]))),
          30_000,
        );
      });
      // Not awaited: the time ends with the picture, whenever the call itself returns.
      void (zaps ? watch.page.parts.channels.switchChannel(channel) : liveTuner.playLiveChannel(channel));
      return picture;
    },
    [at, isZap] as const,
  );

const host = await HostProcess.start({ isInstalled: true });
await buildPage('e2e/support/watch_page');
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: SIZE });
const { email } = await signInHost(host, 'ada@example.org');
await page.goto(host.address);
await page.goto(`${host.origin}/watch_page/index.html`);
// The page's script sets this global, and every later step relies on it.
await page.waitForFunction(() => 'watch' in globalThis);
await page.evaluate((user) => watch.signIn(user, 'correct horse', 'demo'), email);
// Channels of their own: the demo provider draws the last seconds of a channel for its
// first viewer, not for the next.
const addresses = await page.evaluate(async (count) => {
  // With a count of 15 these are channels 15 to 29, while the application opens 0 to 14.
  const { liveTv, streamAddresses, liveQuality } = watch.services;
  const channels = liveTv.channels.slice(count, 2 * count);
  const ids = await Promise.all(channels.map((channel) => liveQuality.pickLiveVersion(channel)));
  return Promise.all(ids.map((id) => streamAddresses.resolveLiveStreamUrl(id) as Promise<string>));
}, TIMES);
console.log(`Load of this machine: ${loadavg()[0]!.toFixed(1)}`);

// In turn, so that other work on this machine slows both alike.
const openings: number[] = [];
const openingsAlone: number[] = [];
for (const [at, address] of addresses.entries()) {
  openings.push(await openChannel(page, at, false));
  // Leaves the player, so that the next round opens a channel afresh instead of zapping.
  await page.evaluate(() => watch.page.exitPlayer());
  await wait(500);
  let player: ReturnType<typeof startAlone> | undefined;
  openingsAlone.push(
    await timed(async () => {
      // Starting the player is part of the time here, unlike in the zaps further down, where one
      // player stays open.
      player = startAlone();
      await player.open(address);
    }),
  );
  await player?.close();
}
report({
  what: 'Picture after opening a channel',
  value: middle(openings),
  unit: 'ms',
  goal: 'at most 50 ms more',
  yardstick: { what: 'libmpv alone', value: middle(openingsAlone) },
});

// A zap needs a channel to leave. Channel 30 lies outside both groups measured here.
await openChannel(page, 2 * TIMES, false);
const alone = startAlone();
const zaps: number[] = [];
const zapsAlone: number[] = [];
for (const [at, address] of addresses.entries()) {
  await wait(500);
  zaps.push(await openChannel(page, at, true));
  // Otherwise the frames of the last channel would count.
  alone.stop();
  await wait(500);
  zapsAlone.push(await timed(() => alone.open(address)));
}
await alone.close();
report({
  what: 'Picture after a zap',
  value: middle(zaps),
  unit: 'ms',
  goal: 'at most 100 ms more',
  yardstick: { what: 'libmpv alone', value: middle(zapsAlone) },
});

const session = await page.context().newCDPSession(page);
const pageMemory = async () => {
  // Without this, objects that are merely waiting for collection would count as memory in use.
  await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  return usedSize / 2 ** 20;
};
const memory = async () => {
  // Gives host and players five seconds to settle before they are measured.
  await wait(5000);
  return { ...memoryOf(host.process.pid!), page: await pageMemory() };
};
let before = await memory();
await page.evaluate(async () => {
  const { channels } = watch.services.liveTv;
  for (let zap = 1; zap <= 20; zap++) {
    // Not awaited, so a zap may begin while the one before is still under way: 20 of them, 500 ms
    // apart, make the 10 seconds.
    void watch.page.parts.channels.switchChannel(channels[zap]!);
    await new Promise((resolve) => setTimeout(resolve, 500));
  }
});
/**
 * After the hurried zaps the newest player must have the address of channel 20, the last one asked
 * for. A mismatch is printed and does not end the benchmark.
 */
const [played, wanted] = await page.evaluate(async () => {
  const { channels } = watch.services.liveTv;
  const streamId = await watch.services.liveQuality.pickLiveVersion(channels[20]!);
  return [
    await watch.players.at(-1)!.get('path'),
    await watch.services.streamAddresses.resolveLiveStreamUrl(streamId),
  ];
});
console.log(`After 20 zaps in 10 s the ${played === wanted ? 'last' : 'WRONG'} channel plays`);
const tellMemory = async (what: string) => {
  const after = await memory();
  for (const where of ['host', 'players', 'page'] as const)
    report({
      what: `Memory of the ${where} after ${what}`,
      value: after[where],
      unit: 'MB',
      yardstick: { what: 'before', value: before[where] },
      goal: 'no more',
    });
  // The next report compares with this one, so growth shows up in the stretch where it happened.
  before = after;
};
await tellMemory('20 zaps');
for (let zap = 1; zap <= MANY_ZAPS; zap++) {
  // Goes round the channels 0 to 19: zap 19 opens channel 19, zap 20 channel 0 again. The first
  // one leaves channel 20, so every zap changes the channel.
  await openChannel(page, zap % CHANNELS, true);
  if (zap === MANY_ZAPS / 5) await tellMemory(`${zap} zaps`);
}
await tellMemory(`${(MANY_ZAPS * 4) / 5} more`);
console.log(`Load of this machine: ${loadavg()[0]!.toFixed(1)}`);
await browser.close();
await host.dispose();
// Ends the process even if something still keeps its event loop busy.
process.exit();
