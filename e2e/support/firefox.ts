import { type ElementHandle, launch, type Page } from 'puppeteer-core';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { FIREFOX, findProgram } from '../../host/device/system_packages.mjs';
import { expectMovingPixels, readPixels } from './moving_picture.ts';
import { test as base, expect } from './new_device.ts';
import { signInHost } from './sign_in.ts';

export { expect };

/** As long as Playwright's own pages wait. */
const PATIENCE_MS = 90_000;

/**
 * A page in the system's Firefox, which Playwright cannot drive. It is signed in and has the demo playlist.
 */
export const test = base.extend<{ firefox: Page }>({
  firefox: async ({ host, viewport }, use) => {
    const { call, demoAddress } = await signInHost(host, 'ada@example.org');
    await addTestPlaylist(call, demoPlaylist(demoAddress));
    const executablePath = FIREFOX.map(findProgram).find((path) => path)!;
    const browser = await launch({
      browser: 'firefox',
      executablePath,
      defaultViewport: viewport,
      timeout: PATIENCE_MS,
    });
    const page = await browser.newPage();
    page.setDefaultTimeout(PATIENCE_MS);
    await page.goto(host.address);
    await use(page);
    await browser.close();
  },
});

/** Waits until a button with this text or label can be seen on the page in front. */
export async function see(page: Page, name: string) {
  const button = page.locator(
    `::-p-xpath(//*[self::button or @role="button"][not(ancestor::*[@inert])][@aria-label="${name}" or contains(., "${name}")])`,
  );
  await expectToBeSeen(await button.waitHandle());
  return button;
}

export const click = async (page: Page, name: string) => (await see(page, name)).click();

/** Waits until what has the focus contains this text, or has it as its label, and can be seen. */
export async function expectFocus(page: Page, name: string) {
  const focused = await page.waitForFunction(
    (wanted) => {
      const element = document.activeElement!;
      return element.ariaLabel === wanted || element.textContent.includes(wanted) ? element : null;
    },
    {},
    name,
  );
  await expectToBeSeen(focused as ElementHandle);
}

/** Nothing around the element is transparent. */
const expectToBeSeen = (element: ElementHandle) =>
  expect
    .poll(() =>
      element.evaluate((shown) => {
        let opacity = 1;
        for (let around: Element | null = shown as Element; around; around = around.parentElement)
          opacity *= Number(getComputedStyle(around).opacity);
        return opacity;
      }),
    )
    .toBe(1);

export const expectMovingPicture = (page: Page) =>
  expectMovingPixels(async () => (await page.waitForSelector('canvas'))!.evaluate(readPixels));
