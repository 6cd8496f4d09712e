/*
 * Tests the frame around the tabs on a phone: the bottom bar, the way back, update and offline
 * notices, the renewal of the session, and links. The earlier tests load a specially built page
 * that offers its objects as a global named shell, which lets them set the network or open a
 * destination directly. The last test uses the application itself. Answers that the local services
 * should give are set by requests to their weather address.
 */
import type { Page } from '@playwright/test';
import { pathTo } from '#core/net/path_to.ts';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

// The tests run in the order written, and a failure skips the rest. The last one signs in with the
// account that the one before it registers.
test.describe.configure({ mode: 'serial' });
// The page must be built before openShell can load it, and one build serves the tests that follow.
test.beforeAll(() => buildPage('e2e/support/shell_page'));
test.beforeEach(async ({ host }) => {
  // The tests register and go straight on, with no step in between that confirms the address.
  await fetch(`${host.services}/weather/accounts`, { method: 'PATCH', body: '{"confirmsAddresses":false}' });
});

const EMAIL = 'ada@example.org';
const PASSWORD = 'Correct horse 1!';

/** The shell with tabs that can be told apart. */
async function openShell(page: Page) {
  await page.goto('/shell_page/index.html');
  // The global appears once the page's script has run. Calls that use it would fail before that.
  await page.waitForFunction(() => 'shell' in globalThis);
}
const tab = (page: Page, name: string) => page.getByRole('navigation').getByRole('button', { name }).tap();
test('the bottom bar of a phone on its side leaves while one scrolls down, and comes back', async ({
  page,
}) => {
  await page.setViewportSize({ width: 844, height: 390 });
  await openShell(page);
  await tab(page, 'Films');
  const bar = page.getByRole('navigation');
  const scrollTo = (top: number) =>
    page.locator('[data-tab=movies] > div').evaluate((list, to) => list.scrollTo(0, to), top);
  await scrollTo(300);
  await expect(bar).not.toBeInViewport();
  // Going up by 100 px is enough to bring the bar back, although the list is still far from its
  // top.
  await scrollTo(200);
  await expect(bar).toBeInViewport();

  // A page that does not scroll could not bring it back.
  await scrollTo(300);
  await expect(bar).not.toBeInViewport();
  await page.evaluate(() => shell.services.destinations.open('liveTv'));
  await expect(bar).toBeInViewport();
});

test('hidden tabs keep their state, Back leads to the first one and then asks', async ({ page }) => {
  await openShell(page);
  await tab(page, 'Films');
  await page.getByRole('button', { name: 'Films 0' }).tap();
  await page.getByText('Films, row 30').scrollIntoViewIfNeeded();
  const scrolled = await page.locator('[data-tab=movies] > div').evaluate((list) => list.scrollTop);
  // Makes the later comparison meaningful: a list that had not moved would be at 0 before and
  // after.
  expect(scrolled).toBeGreaterThan(500);
  await tab(page, 'TV');
  await expect(page.getByText('Live is shown')).toBeVisible();
  await expect(page.getByText('Films, row 30')).not.toBeVisible();

  // From a page above the shell: that page closes.
  await page.evaluate(() => {
    shell.services.destinations.open('languageSettings');
  });
  await expect(page.getByRole('heading', { name: 'Language' })).toBeVisible();
  await page.evaluate(() => shell.services.destinations.open('movies'));
  await expect(page.getByRole('heading', { name: 'Language' })).toHaveCount(0);
  await expect(page.getByText('Films, row 30')).toBeInViewport();
  // The tap changed the button from 'Films 0' to 'Films 1'. A tab that had been built anew would
  // show 0 again.
  await expect(page.getByRole('button', { name: 'Films 1' })).toBeAttached();
  expect(await page.locator('[data-tab=movies] > div').evaluate((list) => list.scrollTop)).toBe(scrolled);

  // Back first leads from the films to the first tab. The next one asks, and Stay must leave the
  // count of quits at 0. Asked again, Leave raises it to 1.
  await page.goBack();
  await expect(page.getByText('Explorer is shown')).toBeVisible();
  await page.goBack();
  await page.getByRole('button', { name: 'Stay' }).tap();
  await expect(page.getByRole('dialog')).toHaveCount(0);
  expect(await page.evaluate(() => shell.quits)).toBe(0);
  await page.goBack();
  await page.getByRole('button', { name: 'Leave' }).tap();
  await expect.poll(() => page.evaluate(() => shell.quits)).toBe(1);
});

test('a tab that has no room any more gives way to the first', async ({ page }) => {
  await page.setViewportSize({ width: 800, height: 844 });
  await openShell(page);
  await tab(page, 'Playlists');
  await expect(page.getByText('Monitoring is shown')).toBeVisible();
  // At 800 px the playlists have a tab of their own, at 390 px they do not. The tab on show
  // disappears, so the first one must take its place.
  await page.setViewportSize({ width: 390, height: 844 });
  await expect(page.getByText('Explorer is shown')).toBeVisible();
  // Without a playlist there is no agenda either.
  await expect(page.getByRole('navigation').getByRole('button')).toHaveCount(4);
});

test('an offered update covers nothing of the page', async ({ page, host }) => {
  // There is a newest build but no lowest accepted one, so the update is offered and the page
  // stays usable.
  const versions = { platforms: { android: { latestBuild: 9999 } }, links: { play: 'https://example.org' } };
  const body = JSON.stringify({ place: '/system/app-version', body: JSON.stringify({ data: versions }) });
  await fetch(`${host.services}/weather`, { method: 'POST', body });
  await openShell(page);
  await page.evaluate(() => shell.services.appUpdates.checkForUpdate());
  // The prepared answer is removed after the check, while the notice it caused stays on the page.
  await fetch(`${host.services}/weather`, { method: 'DELETE' });
  const edgesOf = (selector: string) =>
    page.locator(selector).evaluate((element) => {
      const { top, bottom } = element.getBoundingClientRect();
      return { top: Math.round(top), bottom: Math.round(bottom) };
    });
  for (const width of [390, 800]) {
    await page.setViewportSize({ width, height: 844 });
    // The tab must begin exactly where the notice ends. If the notice ends at 60, a tab that
    // begins at 50 gives -10 and is covered, and one at 70 gives 10 and leaves a gap.
    await expect
      .poll(async () => (await edgesOf('[data-tab=liveTv]')).top - (await edgesOf('aside')).bottom)
      .toBe(0);
  }
  await page.getByRole('button', { name: 'Close' }).tap();
  await expect(page.locator('aside')).toHaveCount(0);
});

test('the offline page waits until the film is over, and goes by itself', async ({ page }) => {
  await openShell(page);
  const offline = page.getByRole('heading', { name: 'You are offline' });
  await page.evaluate(() => {
    const close = shell.services.playback.begin();
    // A function cannot be handed back to the test, so it is kept in the page until the film is to
    // end.
    Object.assign(globalThis, { close });
    shell.setNetwork([]);
  });
  // An immediate check would pass even if the offline page were just about to appear.
  await page.waitForTimeout(500);
  await expect(offline).toHaveCount(0);
  await page.evaluate(() => (globalThis as never as { close(): void }).close());
  await expect(offline).toBeVisible();
  // A second report of the same state must not put another offline page on top of the first.
  await page.evaluate(() => shell.setNetwork([]));
  await expect(offline).toHaveCount(1);
  await page.evaluate(() => shell.setNetwork(['wifi']));
  await expect(offline).toHaveCount(0);
  await expect(page.getByText('Explorer is shown')).toBeVisible();
});

test('after a long pause the session is renewed once', async ({ page }) => {
  // The clock has to be replaced before the page loads, so that its scripts use the replaced one
  // from the start.
  await page.clock.install();
  await openShell(page);
  // The page does not know the test's imports.
  const path = pathTo('/playlists', { pre_validated: '1' });
  await page.evaluate(
    async ({ email, password, path }) => {
      const { auth, session, http, onboarding } = shell.services;
      await auth.register(email, password);
      await onboarding.markOnboardingCompleted();
      const playlist = {
        name: 'Living room',
        type: 'M3U' as const,
        url: 'http://127.0.0.1:1/',
        preValidated: true,
      };
      await http.post(path, playlist);
      const seen: string[] = [];
      Object.assign(globalThis, { seen });
      // Listening starts after the registration, so the list holds what happens from here on.
      session.events.listen((event) => seen.push(event));
    },
    { email: EMAIL, password: PASSWORD, path },
  );
  const setVisibility = (visibility: string) =>
    page.evaluate((now) => {
      // The property on the document hides the browser's own value, and being configurable it can
      // be defined again at the next call. The browser sends no event for this, so the next line
      // does.
      Object.defineProperty(document, 'visibilityState', { value: now, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, visibility);
  const seen = () => page.evaluate(() => (globalThis as never as { seen: string[] }).seen);
  await setVisibility('hidden');
  // Tokens that were made in the same second are the same.
  await page.waitForTimeout(1000);
  // Simulates sleep: no timer ran in the meantime, and the token has expired.
  await page.clock.setSystemTime(Date.now() + 8 * 3_600_000);
  await setVisibility('visible');
  await setVisibility('hidden');
  // The page becomes visible twice in quick succession, so the second time may fall into a renewal
  // that is still under way. One event is expected for both.
  await setVisibility('visible');
  await expect.poll(seen).toEqual(['tokenRefreshed']);
  // Leaves time for a second renewal, which the poll above would have missed by stopping at the
  // first match.
  await page.waitForTimeout(500);
  expect(await seen()).toEqual(['tokenRefreshed']);
  expect(await page.evaluate(() => shell.services.session.hasFreshToken())).toBe(true);
});

test('links open a closed application, a running one, and wait for a sign-in', async ({ page, host }) => {
  const language = page.getByRole('heading', { name: 'Language' });
  // The link is passed as a start argument, so it is there before any page has been loaded.
  await host.restart('SIGTERM', ['korvello://settings/language']);
  await page.goto(host.address);
  await expect(language).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).tap();
  await expect(language).toHaveCount(0);

  // A link that leads nowhere must not keep the next one from opening.
  await host.openLink('korvello://nowhere/at/all');
  await host.openLink('korvello://settings/language');
  await expect(language).toBeVisible();
  await page.getByRole('button', { name: 'Back' }).tap();

  // Two quick taps at one place count as one.
  await page.waitForTimeout(600);
  await page.getByRole('button', { name: 'Me', exact: true }).tap();
  await page.getByRole('button', { name: 'My account' }).tap();
  await page.getByRole('button', { name: 'Sign out' }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Sign out' }).last().tap();
  await expect(page.getByRole('button', { name: 'Sign in' })).toBeVisible();
  await host.openLink('korvello://settings/language');
  // The link must have no visible effect while nobody is signed in. It is not sent again, so the
  // page that opens after the sign-in shows that it was kept.
  await page.waitForTimeout(500);
  await expect(language).toHaveCount(0);
  await page.getByRole('textbox', { name: 'E-mail address' }).fill(EMAIL);
  await page.getByRole('textbox', { name: 'Password' }).fill(PASSWORD);
  await page.getByRole('button', { name: 'Sign in' }).tap();
  await expect(language).toBeVisible();
});
