import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import type { HostProcess } from '../support/host_process.ts';
import { expect, test } from '../support/test.ts';
import type { TvListName } from '../support/watch_page/tv_lists.tsx';
import { waitForPicture } from './film_page.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));

const PASSWORD = 'correct horse';
async function signIn(page: Page, host: HostProcess, name: string) {
  const email = `${name}@example.org`;
  const body = JSON.stringify({ email, password: PASSWORD });
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body });
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
  await page.evaluate((given) => watch.signIn(...given), [email, PASSWORD, 'demo'] as const);
}
/** Reads the value from libmpv. */
const ask = (page: Page, property: string) =>
  page.evaluate(
    (name) =>
      watch.players
        .at(-1)
        ?.get(name)
        .catch(() => null),
    property,
  );
const expectProperty = (page: Page, property: string, value: string | null) =>
  expect.poll(() => ask(page, property), { timeout: 15_000 }).toBe(value);
const press = async (page: Page, ...keys: string[]) => {
  for (const key of keys) {
    await page.keyboard.press(key);
    // Two presses of OK within 350 ms count as one.
    if (key === 'Enter') await page.waitForTimeout(400);
  }
};
const show = (page: Page, name: TvListName) => page.evaluate((list) => watch.showTvList(list), name);
const focused = (page: Page) => page.locator(':focus');

test('by keys a film gets another sound, subtitles, speed and timing', async ({ page, host }) => {
  await signIn(page, host, 'television');
  const open = async () => {
    await page.evaluate(() => watch.open({ streamUrl: watch.clip, movieId: 12 }));
    await waitForPicture(page);
  };
  await open();
  await expectProperty(page, 'current-tracks/audio/lang', 'eng');
  const picture = (name: string) => page.screenshot({ path: test.info().outputPath(`${name}.png`) });

  await show(page, 'columns');
  await expect(focused(page)).toHaveText('English');
  await press(page, 'ArrowUp', 'Enter');
  await expectProperty(page, 'current-tracks/audio/lang', 'fra');
  await expect(page.getByRole('status')).toHaveText('Français');
  await expect(focused(page)).toHaveText('Français');
  await press(page, 'ArrowRight', 'ArrowDown', 'Enter');
  await expectProperty(page, 'current-tracks/sub/lang', 'fra');
  await picture('columns');
  await press(page, 'Escape');

  await show(page, 'speed');
  await expect(focused(page)).toContainText('1x');
  await press(page, 'ArrowDown', 'Enter');
  await expectProperty(page, 'speed', '1.250000');
  await picture('speed');
  await press(page, 'Escape');

  await show(page, 'delays');
  await expect(focused(page)).toContainText('−0.5 s');
  await press(page, 'Enter', 'ArrowRight', 'ArrowDown', 'ArrowDown', 'Enter');
  await expectProperty(page, 'audio-delay', '-0.500000');
  await expectProperty(page, 'sub-delay', '0.100000');
  await picture('delays');
  await press(page, 'Escape');

  await page.evaluate(() => watch.page.exitPlayer());
  await open();
  await expectProperty(page, 'current-tracks/audio/lang', 'fra');
  await expectProperty(page, 'current-tracks/sub/lang', 'fra');
  await expectProperty(page, 'audio-delay', '-0.500000');
  await show(page, 'panel');
  await picture('panel');
});
