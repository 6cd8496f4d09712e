/*
 * Measures how quickly the interface answers while it holds a very large catalogue. A local server
 * plays the provider and also notes which pictures are asked for. Each pass through
 * withApplication starts a new host, signs in, adds that provider as a playlist, lets the page
 * settle and then hands it over for measuring. The first pass uses a phone-sized window for
 * opening and sorting films, the second a television layout for moving the focus by keys.
 */
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { chromium, type Page } from '@playwright/test';
import { addTestPlaylist } from '#local-services/testing.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { signInHost } from '../e2e/support/sign_in.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { pressKeys } from './frames.ts';
import { longestTaskOf } from './longest_task.ts';
import { report } from './report.ts';

const FILMS = 150_000;
const SERIES = 30_000;
const CATEGORIES = 200;
/** Time for the shell to warm up its hidden tabs. */
const SETTLE_MS = 20_000;
const TRACE = { categories: ['toplevel', 'disabled-by-default-devtools.timeline'] };

/**
 * A set of paths, so a picture that is requested twice counts once.
 */
const pictures = new Set<string>();
/**
 * Stays empty until the server listens, because the picture addresses inside the lists need its
 * port.
 */
const responses: Record<string, string> = {};
const server = createServer((request, response) => {
  // The request holds only a path and a query, so a base is needed to parse it; its host name is
  // never contacted.
  const { pathname, searchParams } = new URL(request.url!, 'http://provider');
  if (pathname.endsWith('.jpg')) pictures.add(pathname);
  const action = searchParams.get('action');
  // An unknown action gets an empty list. A request without an action gets the account answer, and
  // that includes the pictures: they are counted but not really served.
  response.end(action ? (responses[action] ?? '[]') : '{"user_info":{"auth":1,"status":"Active"}}');
});
await once(server.listen(0, '127.0.0.1'), 'listening');
const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

const listOf = (length: number, rowOf: (i: number) => object) =>
  JSON.stringify(Array.from({ length }, (_, i) => rowOf(i)));
/**
 * The values follow from the index, so runs are comparable. Index 1 gives 7919 % 100 = 19 and so a
 * rating of 1.9; neighbours get very different ratings, which leaves the sort real work.
 */
const titleOf = (i: number) => ({
  name: `FR - Journey to island ${100_000 + i} (${new Date().getFullYear() - (i % 3)}) FHD`,
  category_id: String(i % CATEGORIES),
  rating: ((i * 7919) % 100) / 10,
});
/** Two of three films have a TMDB id, and every tenth film is the one before it in another language. */
function filmOf(i: number) {
  // Index 11 is a copy of film 10: it keeps the category, rating, year and id "11", and only the
  // beginning of the name changes. Index 21 copies film 20, which has an empty id because 20 % 3
  // is 2, so that pair has only its titles to go by.
  const isCopy = i % 10 === 1;
  const original = isCopy ? i - 1 : i;
  const film = { ...titleOf(original), tmdb: original % 3 === 2 ? '' : String(original + 1) };
  return isCopy ? { ...film, name: film.name.replace('FR - Journey to', 'EN - Voyage to the') } : film;
}
/**
 * 7919 shares no factor with 150,000, so each film gets a minute offset of its own and the order
 * by date differs from the order of the list. Film 1 lies 7919 minutes back, film 2 twice that.
 */
const addedAt = (i: number) => String(Math.floor(Date.now() / 1000) - ((i * 7919) % FILMS) * 60);
const categories = listOf(CATEGORIES, (i) => ({
  category_id: String(i),
  category_name: i ? `Shelf ${i}` : 'NETFLIX',
}));
// Filled in before any application starts, so no list is requested while it is still missing.
Object.assign(responses, {
  get_vod_streams: listOf(FILMS, (i) => ({
    ...filmOf(i),
    stream_id: i + 1,
    stream_icon: `${url}/${i}.jpg`,
    added: addedAt(i),
  })),
  get_series: listOf(SERIES, (i) => ({
    ...titleOf(i),
    series_id: i + 1,
    cover: `${url}/s${i}.jpg`,
    last_modified: addedAt(i),
  })),
  get_vod_categories: categories,
  get_series_categories: categories,
});

const browser = await chromium.launch({ executablePath });

async function withApplication(
  args: string[],
  viewport: { width: number; height: number },
  use: (page: Page) => Promise<void>,
) {
  const host = await HostProcess.start({ args });
  // Covers a run that ends early through an error. Exit handlers cannot wait for anything, hence
  // the plain kill instead of the asynchronous dispose.
  process.on('exit', () => host.process.kill());
  const { call } = await signInHost(host, 'ada@example.org');
  await addTestPlaylist(call, { name: 'Large', type: 'XTREAM', url, username: 'a', password: 'b' });
  const page = await browser.newPage({ viewport });
  page.setDefaultTimeout(60_000);
  await page.goto(host.address);
  await page.waitForURL(`${host.origin}/`);
  // The series entry in the page's performance timeline is taken as the sign that the catalogue
  // has loaded; without this wait, loading would mix with what is measured.
  await page.waitForFunction(() => performance.getEntriesByName('catalogue.series').length > 0);
  await page.waitForTimeout(SETTLE_MS);
  await use(page);
  await page.close();
  await host.dispose();
}

await withApplication([], { width: 390, height: 844 }, async (page) => {
  // Sorts in the same page, so the yardstick has the same engine and the same load on the machine.
  // The keys repeat between 0 and 99, as the ratings do before their division by ten.
  const sortAlone = await page.evaluate((length) => {
    const keys = Array.from({ length }, (_, i) => ({ key: (i * 7919) % 100 }));
    const begin = performance.now();
    keys.sort((a, b) => a.key - b.key);
    return performance.now() - begin;
  }, FILMS);
  const yardstick = { what: 'one uninterrupted sort of as many numbers', value: sortAlone };

  // Forgets the pictures requested during the start, so the count at the end covers only what
  // follows.
  pictures.clear();
  // Click, waiting and clock all run inside the page, which keeps the round trip to this process
  // out of the result. The document is checked once per frame, so the value is only as fine as a
  // frame.
  const firstRows = await page
    .getByRole('button', { name: 'Films', exact: true })
    .evaluate(async (tab: HTMLElement) => {
      const begin = performance.now();
      tab.click();
      while (!document.querySelector('[data-tab=movies] section button'))
        await new Promise(requestAnimationFrame);
      return performance.now() - begin;
    });
  report({
    what: `The Films tab shows its first rows of ${FILMS} films`,
    value: firstRows,
    unit: 'ms',
    yardstick,
    goal: 'within 200 ms',
  });

  const poster = page.locator('[data-tab=movies] header + div button').nth(2);
  await browser.startTracing(page, TRACE);
  await page.getByRole('region', { name: 'Recently added' }).getByText('See all').click();
  // Waits for the third button of the grid, so that the first sort order is not chosen before the
  // grid is drawn.
  await poster.waitFor();
  for (const order of ['Rating', 'Quality']) {
    await page.getByText(order, { exact: true }).click();
    // A fixed pause that lets the work of each sort fall inside the trace.
    await page.waitForTimeout(3000);
  }
  const longest = longestTaskOf(await browser.stopTracing());
  report({
    what: 'Longest task while all films are opened and sorted twice',
    value: longest,
    unit: 'ms',
    yardstick,
    goal: 'under 35 ms',
  });
  console.log(`Posters requested for the hub and these three grids: ${pictures.size}`);
});

await withApplication(['--tv'], { width: 1280, height: 720 }, async (page) => {
  // The event is sent straight to the button, without the pointer movement that a normal click
  // would bring.
  await page.locator('nav').first().getByRole('button', { name: 'Films' }).dispatchEvent('click');
  // The keys need a known starting point. From here the sequence goes right twice, up, down and
  // left twice, so it covers both directions.
  await page.getByRole('region', { name: 'Recently added' }).getByRole('button').first().focus();
  const value = await pressKeys(page, [
    'ArrowRight',
    'ArrowRight',
    'ArrowUp',
    'ArrowDown',
    'ArrowLeft',
    'ArrowLeft',
  ]);
  await page.goto('about:blank');
  await page.setContent('<button>One</button><button>Two</button>');
  // This page does nothing but focus the other button on a key, so its time is the part that the
  // browser and the measuring itself need.
  await page.evaluate(() =>
    addEventListener('keydown', () => document.querySelector<HTMLElement>('button:not(:focus)')!.focus()),
  );
  const yardstick = { what: 'between two plain buttons', value: await pressKeys(page, ['ArrowRight']) };
  report({
    what: 'An arrow key moves the focus in the hub',
    value,
    unit: 'ms',
    yardstick,
    goal: 'within 10 ms',
  });
});
await browser.close();
server.close();
// Ends the process even if something still holds the event loop open, such as a kept connection to
// the server, and runs the exit handlers that kill the hosts.
process.exit();
