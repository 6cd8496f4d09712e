/*
 * Checks with a remote that the pages of actors, marathons and collections can be reached,
 * scrolled and left without losing the focus. Each test signs in on a page that exposes `watch`,
 * through which services are replaced before the page under test opens. Most steps are a key
 * followed by an assertion on the focus, which also waits until the page is ready for the next
 * key.
 */
import type { Locator, Page } from '@playwright/test';
import { castOf } from '#local-services/world.ts';
import { FILM, filmLaunch, play, signInToWatch } from '../player/film_page.ts';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import { expectFilmPage, expectTitlesAndMarks, openDemoCollection, STAR, TITLES } from './demo_collection.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));
test.beforeEach(async ({ page, host }, { testId, repeatEachIndex, retry }) => {
  // The name differs for each test, repetition and retry, so a rerun doesn't meet what an earlier
  // run has saved.
  await signInToWatch(page, host, `${testId}-${repeatEachIndex}-${retry}`);
  // Lets a test press OK twice without a pause.
  await page.evaluate(() => {
    watch.services.pressGuard.accept = () => true;
  });
});

const focused = (page: Page) => page.locator(':focus');
const heading = (page: Page, name: string | RegExp) => page.getByRole('heading', { name, level: 1 });

/** Presses a key until the focus is on or inside the target. */
const moveTo = (page: Page, key: string, target: Locator) =>
  expect(async () => {
    // An element counts as reached when it or something inside it has the focus, so a whole region
    // can be a target. The key is pressed only while that isn't so, and the focus gets 100 ms to
    // move.
    const reached = target.and(page.locator(':focus-within'));
    if ((await reached.count()) === 0) await page.keyboard.press(key);
    await expect(reached).toHaveCount(1, { timeout: 100 });
  }).toPass({ intervals: [0] });

test('from an actor to a marathon, its first film, the end of the biography and the shared films', async ({
  page,
}) => {
  const press = (key: string) => page.keyboard.press(key);
  await page.evaluate(({ tmdbId, name }) => {
    const { explorerService, titleLinks } = watch.services;
    const fetch = explorerService.fetchActorFilmography.bind(explorerService);
    // Every request fails until the test says otherwise, however many the page makes while it opens.
    let isDown = true;
    // The flag lives inside the page, out of the test's reach, so an event sent from the test
    // flips it.
    addEventListener('backend-returns', () => {
      isDown = false;
    });
    explorerService.fetchActorFilmography = async (id) => {
      const found = isDown ? null : await fetch(id);
      // 100 times 29 characters make a text of 2,900, with a last line that can be recognised.
      const biography = `${'A long life, told at length. '.repeat(100)}\nThe end.`;
      // A failed request stays null. In a successful one only the biography is exchanged.
      return found && { ...found, actor: { ...found.actor, biography } };
    };
    void titleLinks.open('person', { tmdbId, name });
  }, STAR);
  await expect(page.getByRole('alert')).toBeVisible();
  await moveTo(page, 'ArrowDown', page.getByRole('button', { name: 'Try again' }));
  await page.evaluate(() => dispatchEvent(new Event('backend-returns')));
  await press('Enter');
  await expect(focused(page)).toHaveText(/^Watch ./);

  await press('ArrowDown');
  await expect(focused(page)).toContainText(' saga');
  await press('Enter');
  await expect(focused(page)).toHaveText('Start');
  await press('Enter');
  await expectFilmPage(page);
  // The check of the film page asks for an attached button and no more. This waits until the
  // marathon has gone, so that Escape closes the film.
  await expect(heading(page, / saga$/)).toHaveCount(0);
  await press('Escape');
  await expect(focused(page)).toHaveText('Start');
  await press('Escape');
  await expect(focused(page)).toContainText(' saga');

  await press('ArrowUp');
  await moveTo(page, 'ArrowRight', page.getByRole('button', { name: 'Biography' }));
  await press('Enter');
  await expect(focused(page)).toContainText('A long life');
  await moveTo(page, 'ArrowDown', page.getByRole('button', { name: 'The end.' }));
  // The last line must be visible in full, so the focus has to scroll the text along.
  await expect(focused(page)).toBeInViewport({ ratio: 1 });
  await press('Escape');
  await expect(focused(page)).toHaveText('Biography');

  await moveTo(page, 'ArrowDown', page.getByRole('region', { name: 'Duos' }));
  await expect(focused(page)).toBeInViewport({ ratio: 0.9 });
  await press('Enter');
  // The partner isn't known here, so the heading is matched up to the "&" alone.
  await expect(heading(page, `${STAR.name} & `)).toBeVisible();
  await expect(focused(page)).toContainText(`${STAR.name.split(' ')[0]} · `);
});

test('X-Ray leaves the player for the page of an actor, whose last row the remote reaches', async ({
  page,
  host,
}) => {
  await page.evaluate(() => {
    watch.services.introSegments.fetchIntroSegments = async () => [];
  });
  await play(page, filmLaunch(host));
  // The bar hides by itself, on a busy machine even between two keys.
  await expect(async () => {
    // A try may end just before the dialog appears. Looking for it first keeps the next try from
    // pressing keys into it.
    if (await page.getByRole('dialog').isVisible()) return;
    // A bare `inert` attribute reads as an empty string, hence the comparison with null instead of
    // a test for truth.
    if ((await page.getByTestId('controls').getAttribute('inert')) !== null)
      await page.keyboard.press('ContextMenu');
    await page.getByRole('button', { name: 'X-Ray' }).press('Enter', { timeout: 1000 });
    await expect(page.getByRole('dialog')).toBeVisible({ timeout: 1000 });
  }).toPass();
  await expect(focused(page)).toHaveText('Cast');
  const { name } = castOf(FILM)[0]!.person;
  await moveTo(page, 'ArrowDown', page.getByRole('dialog').getByRole('button', { name }));
  await page.keyboard.press('Enter');
  await expect(focused(page)).toHaveText(/filmography/i);
  await page.keyboard.press('Enter');

  await expect(focused(page)).toHaveText(/^Watch ./);
  await moveTo(page, 'ArrowDown', page.getByRole('region', { name: 'Duos' }));
  await expect(focused(page)).toBeInViewport();
  // The way back up must also bring the name into view, though the heading itself can't be
  // focused.
  await moveTo(page, 'ArrowUp', page.getByRole('button', { name: /^Watch ./ }));
  await expect(heading(page, name)).toBeInViewport();
});

test('a collection shows its titles and marks, and opens one', async ({ page }) => {
  await openDemoCollection(page);
  await expectTitlesAndMarks(page);
  // One of the three titles is not in the playlist, which leaves two.
  await expect(page.getByText('2 in your playlist')).toBeVisible();
  await page.keyboard.press('ArrowDown');
  await expect(focused(page)).toHaveAccessibleName(TITLES[0]!.names.en);
  // From the first row, Up must scroll back to the very top, with the heading fully visible.
  await page.keyboard.press('ArrowUp');
  await expect(heading(page, 'Mixed')).toBeInViewport({ ratio: 1 });
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Enter');
  await expectFilmPage(page);
});
