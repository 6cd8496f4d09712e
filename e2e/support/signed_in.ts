import { expect, type Page } from '@playwright/test';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import type { Storm } from '#local-services/weather.ts';
import { press } from './by_keys.ts';
import type { HostProcess } from './host_process.ts';
import { test as base } from './new_device.ts';
import { navigationOf, openRailItem } from './rail.ts';
import { signInHost } from './sign_in.ts';

export { expect };

interface Options {
  /** The demo playlist that the account starts with, named "Home". `null` leaves the account without one. */
  demo: Parameters<typeof demoPlaylist>[1] | null;
  /** Whether the one-time feature hints appear. By default they count as seen. */
  showsHints: boolean;
}
export type App = Awaited<ReturnType<typeof prepareApp>>;

/**
 * The fixture for most browser tests, in both layouts: a fresh installation that is signed in and has the
 * demo playlist. The page loads only at `app.open()`, so that a test can add data or bad weather first.
 */
export const test = base.extend<Options & { app: App }>({
  demo: [{}, { option: true }],
  showsHints: [false, { option: true }],
  app: async ({ page, host, demo, showsHints }, use, { project }) =>
    use(await prepareApp(page, host, { demo, showsHints }, project.name === 'television')),
});

async function prepareApp(
  page: Page,
  host: HostProcess,
  { demo, showsHints }: Options,
  isTelevision: boolean,
) {
  const { call, demoAddress, email, userId } = await signInHost(host, 'ada@example.org', { showsHints });
  const playlistId = demo ? await addTestPlaylist(call, demoPlaylist(demoAddress, demo)) : '';
  const navigation = navigationOf(page);

  /** Sends a request to the test controls; `local-services/test_controls.ts` lists them. */
  const control = (method: string, path: string, body?: object) =>
    fetch(`${host.services}/weather${path}`, { method, ...(body && { body: JSON.stringify(body) }) });

  return {
    email,
    userId,
    playlistId,
    demoAddress,
    /** Calls the backend as this account: `call('POST /favorites', body)` returns `{ status, data, … }`. */
    call,
    /** Adds a playlist through the backend and makes it the active one. Returns its id. */
    addPlaylist: (playlist: object) => addTestPlaylist(call, playlist),
    control,
    weather: {
      on: (place: string, storm: Storm) => control('POST', '', { place, ...storm }),
      clear: (place?: string) => control('DELETE', place ? `?${new URLSearchParams({ place })}` : ''),
    },
    press: (...keys: string[]) => press(page, ...keys),
    /** Loads the application and waits for its shell, then opens the tab with this label, if one is given. */
    async open(tab?: string, path = '/') {
      await page.goto(path);
      const shell = isTelevision ? navigation : page.locator('[data-tab]:not([inert])');
      await expect(shell).toBeVisible();
      if (tab) await this.openTab(tab);
    },
    /** By touch in the bottom bar, or by keys in the television's rail. */
    async openTab(name: string) {
      if (isTelevision) await openRailItem(page, name);
      // A shell with a single tab has no bar.
      else if ((await navigation.count()) > 0)
        await navigation.getByRole('button', { name, exact: true }).click();
    },
  };
}
