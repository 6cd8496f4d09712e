/*
 * Measures the longest task while an agenda of 40 matches finds its channels among 50,000. The
 * agenda's answer is prepared and handed to the host before the page opens, so its content is
 * known in advance. The page first settles and is traced for two idle seconds, which gives the
 * yardstick. A second trace then runs from the first sight of the agenda until a match shows its
 * channel.
 */
import { chromium } from '@playwright/test';
import { addTestPlaylist } from '#local-services/testing.ts';
import { GuideProvider } from '../e2e/support/guide_provider.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { signInHost } from '../e2e/support/sign_in.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { longestTaskOf } from './longest_task.ts';
import { report } from './report.ts';

const CHANNELS = 50_000;
const MATCHES = 40;

const provider = await GuideProvider.start('Home', CHANNELS);
// A playlist with film data has an agenda. Nobody answers there.
const settings = { KORVELLO_TMDB_KEY: 'any', KORVELLO_TMDB_URL: 'http://127.0.0.1:9' };
const host = await HostProcess.start({ settings });
const { call } = await signInHost(host, 'ada@example.org');
await addTestPlaylist(call, provider.playlist);

/**
 * The starts spread evenly over seven days, 4.2 hours apart, so the last one lies 163.8 hours
 * ahead. The second candidates count down from `Home 50000` to `Home 49961`, at the far end of the
 * numbering.
 */
const events = Array.from({ length: MATCHES }, (_, at) => ({
  id: `match-${at}`,
  sport: 'football',
  teams: { home: 'Porto', away: 'Benfica' },
  startsAt: new Date(Date.now() + (at * 7 * 86_400_000) / MATCHES).toISOString(),
  candidates: ['Elsewhere Sport', `Home ${CHANNELS - at}`],
}));
/**
 * The answer is turned into text here and again as a field of the request below, so `body` arrives
 * as a string and not as an object.
 */
const body = JSON.stringify({ success: true, data: { buckets: [{ key: 'later', events }] } });
await fetch(`${host.services}/weather`, {
  method: 'POST',
  body: JSON.stringify({ place: '/api/agenda', body }),
});

const browser = await chromium.launch({ executablePath });
const page = await browser.newPage({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
await page.goto(host.address);
await page.getByRole('button', { name: 'TV', exact: true }).click({ timeout: 60_000 });
// The hidden home may list it, too.
await page
  .getByText('Home 1', { exact: true })
  .filter({ visible: true })
  .first()
  .waitFor({ timeout: 60_000 });
// Waits for the background work that follows the first load.
await page.waitForTimeout(5000);

const categories = ['toplevel', 'disabled-by-default-devtools.timeline'];
await browser.startTracing(page, { categories });
await page.waitForTimeout(2000);
/**
 * The first trace has to stop before the second can start, as a browser records one at a time.
 */
const idle = longestTaskOf(await browser.stopTracing());

await page.getByRole('button', { name: 'Agenda', exact: true }).click();
// The first rendering of the tab is no part of the figure; the index takes longer than that.
await page.getByText('Porto – Benfica').first().waitFor();
await browser.startTracing(page, { categories });
// This is the candidate of the first match, the channel with the highest number.
await page.getByText(`Home ${CHANNELS} · probable`).first().waitFor({ timeout: 120_000 });
// The trace runs on for half a second, so that tasks right after the result appears still count.
await page.waitForTimeout(500);
report({
  what: `Longest task while ${CHANNELS} channels are indexed and ${MATCHES} matches find theirs`,
  value: longestTaskOf(await browser.stopTracing()),
  unit: 'ms',
  yardstick: { what: 'the idle page', value: idle },
  goal: 'none over 50 ms',
});
await browser.close();
await host.dispose();
process.exit();
