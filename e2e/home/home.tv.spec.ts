/*
 * Drives the television home by keys and checks where the focus stands while previews, players and
 * reloaded lists come and go. Playing is recognised by a canvas and then by a moving picture,
 * which the hero's preview has too, so a test must see the preview gone before it starts the
 * player. Two tests open a page built beforehand, whose global tvShell lets them reach the
 * services directly. Failures of the feed or of the favourites are made through app.weather.
 */
import type { Page } from '@playwright/test';
import { film } from '#local-services/world.ts';
import { buildPage } from '../support/build_page.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';

// The hero test and the favourites tests open this page, so it must be built before them.
test.beforeAll(() => buildPage('e2e/support/tv_page'));
/** OK is ignored shortly after the previous one, so it is repeated until the player has opened. */
const pressOkUntilPlaying = (page: Page) =>
  expect(async () => {
    // The key is pressed only while no canvas exists, because an OK after the opening would reach
    // the player instead.
    if ((await page.locator('canvas').count()) === 0) await page.keyboard.press('Enter');
    await expect(page.locator('canvas')).toBeAttached({ timeout: 5000 });
  }).toPass();

test('the focused hero previews its film, and gives the connection back for watching it', async ({
  page,
  app,
}) => {
  const hero = { id: 'hero', type: 'movie', title: 'A film', tmdbId: film(0).tmdbId };
  const body = JSON.stringify({ success: true, data: { hero } });
  // The feed is replaced by a single hero whose tmdbId belongs to a film of the test world, so
  // that there is something to preview.
  await app.weather.on('/explorer/all', { body });
  await app.open(undefined, '/tv_page/index.html?all');
  await page.evaluate(() => {
    const { device, playlists } = tvShell.services;
    // The tier otherwise depends on the machine that runs the test.
    Object.assign(device, { performanceTier: 'high' });
    // A getter may stand behind this name, which an assignment would not replace; defining the
    // property on the object itself hides it.
    Object.defineProperty(playlists, 'activeAccount', { value: { id: 'home', connections: 2 } });
  });
  // The row of channels has a button of that name, too.
  const watch = page.getByRole('button', { name: 'Watch', exact: true }).first();
  const preview = page.locator('[data-tab="home"] canvas');
  await expect(watch).toBeFocused();
  // The focus leaves the hero and comes back, and the preview is expected after that return.
  await app.press('ArrowDown', 'ArrowUp');
  await expect(preview).toBeAttached();
  await expectMovingPicture(page);

  // Leaving the hero must remove the preview and returning must start it again, which shows that
  // it can be opened more than once.
  await app.press('ArrowDown');
  await expect(preview).toHaveCount(0);
  await app.press('ArrowUp');
  await expectMovingPicture(page);

  await app.press('Enter');
  await expect(page.getByText('Film · In your playlist')).toBeVisible();
  // pressOkUntilPlaying takes any canvas for the player. With the preview still there it would
  // press nothing and the test would watch the wrong picture.
  await expect(preview).toHaveCount(0);
  await pressOkUntilPlaying(page);
  await expectMovingPicture(page);
});

test('without a feed the home still starts a favourite channel and leads to the mood roulette', async ({
  page,
  app,
}) => {
  await app.call('POST /player/live/favorites', { channelName: 'Velrador Plus' });
  // Status 500 takes the feed away, so the home has to manage with the channels and the favourite
  // added above.
  await app.weather.on('/explorer/all', { status: 500 });
  await app.open();
  const focused = page.locator(':focus');
  // Reads the focus before each press, so a control that has it already is not left. The short
  // timeout and the zero interval make it walk on quickly.
  const walkTo = (text: string, key: string) =>
    expect(async () => {
      if (!(await focused.textContent())?.includes(text)) await app.press(key);
      await expect(focused).toContainText(text, { timeout: 300 });
    }).toPass({ intervals: [0] });

  await expect(page.getByRole('button', { name: /Velrador Plus/ }).first()).toBeAttached();
  // A failed feed must not show up as an error on the home.
  await expect(page.getByRole('alert')).toHaveCount(0);
  await walkTo('Not sure what to watch?', 'ArrowDown');
  await app.press('Enter');
  // The page takes the focus when it has opened, even from the rail.
  await expect(page.locator('[data-tab="search"] :focus')).toBeAttached();

  await app.openTab('Home');
  // Coming back to the tab must restore the focus to the control that was left, not to the first
  // one.
  await expect(focused).toContainText('Not sure what to watch?');
  await walkTo('Velrador Plus', 'ArrowUp');
  await pressOkUntilPlaying(page);
  await expectMovingPicture(page);
});

test('the channel that was watched keeps the focus, although it has moved to the front of its row', async ({
  page,
  app,
}) => {
  // Three rounds of playing and returning need more than the usual time; slow() triples the limit.
  test.slow();
  await app.weather.on('/explorer/all', { status: 500 });
  await app.open();
  const focused = page.locator(':focus');
  const row = page.getByRole('region', { name: 'Live now' });
  const isInRow = () => row.evaluate((section) => section.contains(document.activeElement));
  // Matches only while the focused button is a channel card, told by its heading, so a count of 1
  // means the focus has arrived.
  const card = row
    .getByRole('button')
    .filter({ has: page.getByRole('heading') })
    .and(focused);
  // The row can be the first one, which has the focus by itself.
  await expect(async () => {
    // Inside the row but not on a card the way is up, outside it the way is down. The position is
    // read anew for each press.
    if ((await card.count()) === 0) await app.press((await isInRow()) ? 'ArrowUp' : 'ArrowDown');
    await expect(card).toHaveCount(1, { timeout: 300 });
  }).toPass();
  // Moves away from the front, so that the later check for the first place can notice the
  // channel's move.
  await app.press('ArrowRight', 'ArrowRight', 'ArrowRight');
  // The name is kept as text, because the focused locator is resolved anew at each use and may
  // mean another element later.
  const name = (await focused.getByRole('heading').textContent())!;
  // Plays whatever has the focus, makes sure that it is the remembered channel, and presses Back
  // until no canvas is left.
  const playAndReturn = async () => {
    await pressOkUntilPlaying(page);
    await expect(page.getByRole('heading', { name, level: 1 })).toBeAttached();
    await expectMovingPicture(page);
    // While the player shows its controls, Back only hides them.
    await expect(async () => {
      if ((await page.locator('canvas').count()) > 0) await app.press('Escape');
      await expect(page.locator('canvas')).toHaveCount(0, { timeout: 3000 });
    }).toPass();
  };
  await playAndReturn();
  await expect(focused).toContainText(name);
  // The watched channel now leads the row, so focus kept by position would stand on a different
  // card.
  await expect(row.getByRole('heading', { level: 3 }).first()).toHaveText(name);
  await expect(focused).toBeInViewport({ ratio: 0.9 });
  // The second round starts from the front place, where the channel no longer has to move.
  await playAndReturn();
  await app.press('ArrowDown');
  await expect(focused).toHaveText('Watch');
  // This time playing starts from the Watch button below the row, which must still mean the same
  // channel.
  await playAndReturn();
});

for (const hasTitles of [true, false])
  test(`the rows and the focus stay while favourites are loaded, refused and removed, ${hasTitles ? 'beside titles' : 'on a home of channels'}`, async ({
    page,
    app,
  }) => {
    // A failing feed leaves the home with the mood entry that is awaited below; empty film and
    // series lists leave a home of channels.
    if (hasTitles) await app.weather.on('/explorer/all', { status: 500 });
    else for (const list of ['get_vod', 'get_series']) await app.weather.on(`action=${list}`, { body: '[]' });
    await app.open(undefined, '/tv_page/index.html?all');
    const row = page.getByRole('region', { name: 'Live now' });
    const isInRow = () => row.evaluate((section) => section.contains(document.activeElement));
    // What only this home has: until the lists have come, a home of channels shows films, too.
    const channels = page.getByRole('region', { name: 'UK ENTERTAINMENT' });
    await expect(hasTitles ? page.getByText('Not sure what to watch?') : channels).toBeAttached();
    await expect(row).toBeAttached();
    // The focus must be in the row before the changes begin, since the last check asks whether it
    // is still there.
    await expect(async () => {
      if (!(await isInRow())) await app.press('ArrowDown');
      expect(await isInRow()).toBe(true);
    }).toPass();
    /** Notes what is missing at any moment of that which stands there now. */
    await page.evaluate(() => {
      const home = document.querySelector('[data-tab="home"]')!;
      const shown = () => [
        ...Array.from(home.querySelectorAll('section'), ({ ariaLabel }) => ariaLabel),
        ...(home.textContent.match(/Not sure what to watch/) ?? []),
      ];
      // The titles present now are the measure. Rows that come later are not watched, and a title
      // that vanishes for a moment stays noted in the set even if it returns.
      const before = shown();
      const missing = new Set<string | null>();
      Object.assign(window, { missing });
      // An observer sees states between two checks of the test, such as a row taken out and put
      // back by separate updates.
      new MutationObserver(() => {
        const now = shown();
        for (const title of before) if (!now.includes(title)) missing.add(title);
      }).observe(home, { childList: true, subtree: true });
    });
    const load = () => page.evaluate(() => tvShell.services.liveTv.loadFavouriteChannels());
    const toggle = () =>
      page.evaluate(() => {
        const { liveTv } = tvShell.services;
        // The promise is returned, so evaluate waits for the outcome of the change.
        return liveTv.toggleLiveFavourite(liveTv.channels[3]!);
      });
    // Loads once with success and once against a 503, then lifts the failure, so that the next
    // toggle reaches a working backend.
    const loadAndRefuse = async () => {
      await load();
      await app.weather.on('/player/live/favorites', { status: 503 });
      await load();
      await app.weather.clear('/player/live/favorites');
    };
    await loadAndRefuse();
    expect(await toggle()).toBe(true);
    await loadAndRefuse();
    // The second toggle takes the channel of the first one out again, so both directions are
    // followed by a good and a refused load.
    expect(await toggle()).toBe(true);
    await load();
    await page.evaluate(async () => {
      const { liveTv, films } = tvShell.services;
      // Both lists are forced to load at once, which could empty the rows while the answers are on
      // their way.
      await Promise.all([liveTv, films].map((list) => list.loadItems({ force: true })));
    });
    // A Set does not survive the way out of the page as an array would, so it is spread first.
    expect(await page.evaluate(() => [...(window as never as { missing: Set<string> }).missing])).toEqual([]);
    expect(await isInRow()).toBe(true);
  });
