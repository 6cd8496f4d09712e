/*
 * Looks for memory that keeps growing in a host that runs for many evenings. A page signs in once,
 * then repeats the same evening of loading, pictures and zapping, and the memory of the host's
 * process is read after each. The reports compare the last evening with the middle one, so that
 * growth from merely warming up does not count.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { chromium } from '@playwright/test';
import { buildPage } from '../e2e/support/build_page.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { signInHost } from '../e2e/support/sign_in.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { SIZE } from './libmpv_alone.ts';
import { memoryOf } from './process_memory.ts';
import { report } from './report.ts';

/** A round is about an evening: the catalogue is loaded again, and the viewer zaps and browses. */
const ROUNDS = Number(process.env.ROUNDS ?? 10);
const ZAPS = 20;
const PICTURES = 200;

const host = await HostProcess.start({ isInstalled: true });
await buildPage('e2e/support/watch_page');
const { email } = await signInHost(host, 'ada@example.org');
const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: SIZE });
await page.goto(host.address);
await page.goto(`${host.origin}/watch_page/index.html`);
await page.waitForFunction(() => 'watch' in globalThis);
await page.evaluate((user) => watch.signIn(user, 'correct horse', 'demo'), email);

const spendEvening = (round: number) =>
  page.evaluate(
    async ([at, zaps, pictures]) => {
      const { playlists, playlistSwitcher, liveTv, liveTuner, films, images } = watch.services;
      await playlistSwitcher.switchPlaylist(playlists.playlists[0]!.id, { force: true });
      // The lists fill in the background after the switch, and the indices below need at least one
      // entry in them.
      while (!liveTv.channels.length || !films.items.length)
        await new Promise((resolve) => setTimeout(resolve, 50));
      const posters = films.items.flatMap(({ posterUrl }) => posterUrl ?? []);
      // Loads ten at a time. Round 2, picture 30, offset 4 takes poster 434, so each round goes on
      // where the last one stopped and starts over at the end of the list.
      for (let picture = 0; picture < pictures; picture += 10)
        await Promise.all(
          Array.from({ length: 10 }, (_, offset) =>
            images.preload(posters[(at * pictures + picture + offset) % posters.length]!, {
              width: 200,
              height: 300,
              fit: 'cover',
            }),
          ),
        );
      // Round 1 goes from channel 20 to channel 40, and round 2 begins again at 40, because zaps 0
      // to 20 are 21 channels.
      const channelAt = (zap: number) => liveTv.channels[(at * zaps + zap) % liveTv.channels.length]!;
      // Set up before playback starts, so that the first picture cannot be missed. The later zaps
      // wait a fixed second instead.
      const picture = new Promise<void>((resolve) => {
        watch.onPicture = resolve;
      });
      void liveTuner.playLiveChannel(channelAt(0));
      await picture;
      for (let zap = 1; zap <= zaps; zap++) {
        void watch.page.parts.channels.switchChannel(channelAt(zap));
        await new Promise((resolve) => setTimeout(resolve, 1000));
      }
      watch.page.exitPlayer();
    },
    [round, ZAPS, PICTURES] as const,
  );

const evenings: ReturnType<typeof memoryOf>[] = [];
// Counts from 0 up to and including `ROUNDS`: 10 rounds make 11 evenings, and the index in
// `evenings` is the round.
for (let round = 0; round <= ROUNDS; round++) {
  await spendEvening(round);
  await wait(5000);
  const memory = memoryOf(host.process.pid!);
  evenings.push(memory);
  const texts = Object.entries(memory).map(([name, megabytes]) => `${name} ${Math.round(megabytes)} MB`);
  console.log(`${round}: ${texts.join(', ')}`);
}
/**
 * For 10 rounds this is 5, so five more evenings lie between the two readings.
 */
const middle = Math.floor(ROUNDS / 2);
for (const part of ['host', 'players', 'pictures'] as const)
  report({
    what: `Memory of the ${part} after ${ROUNDS} evenings`,
    value: evenings[ROUNDS]![part],
    unit: 'MB',
    yardstick: { what: `after ${middle}`, value: evenings[middle]![part] },
    goal: 'no more',
  });
await browser.close();
await host.dispose();
process.exit();
