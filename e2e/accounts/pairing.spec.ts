/*
 * Pairs a television with a phone, using two hosts and a browser context for each. The television
 * shows a code and a QR picture, the test reads the picture as a camera would, and the link opens
 * on the phone, whose tap completes the sign-in. Disturbances of the backend are set just before
 * the request they should hit.
 */
import { type Browser, expect, type Page, test } from '@playwright/test';
import jsQR from 'jsqr';
import sharp from 'sharp';
import { HostProcess } from '../support/host_process.ts';
import { signInHost } from '../support/sign_in.ts';

let television: HostProcess;
let phone: HostProcess;
test.beforeAll(async () => {
  phone = await HostProcess.start();
  // The television is started from the phone's host, which therefore comes first here and is
  // disposed of last.
  television = await phone.startSecondDevice(['--tv']);
});
test.afterAll(async () => {
  await television.stop();
  await phone.dispose();
});

/**
 * Disturbs one request to this place; the next is answered normally again.
 */
const setWeather = (place: string, status: number) =>
  fetch(`${phone.services}/weather`, { method: 'POST', body: JSON.stringify({ place, status, times: 1 }) });

async function openTelevision(browser: Browser) {
  const context = await browser.newContext({ viewport: { width: 1280, height: 720 } });
  const page = await context.newPage();
  await page.goto(television.address);
  return page;
}
async function openPhone(browser: Browser) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  });
  const page = await context.newPage();
  await page.goto(phone.address);
  return page;
}

/** What the camera of a phone reads off the television. */
async function readQrPicture(page: Page) {
  // jsQR expects four bytes per pixel, so the screenshot gets an alpha channel in case it has
  // none.
  const picture = sharp(await page.screenshot()).ensureAlpha();
  const { data, info } = await picture.raw().toBuffer({ resolveWithObject: true });
  // Without a readable code this is an empty string, on which the URL constructor in the test
  // throws.
  return jsQR(new Uint8ClampedArray(data), info.width, info.height)?.data ?? '';
}

test('a phone signs the television in, and not before the tap', async ({ browser }) => {
  const ada = await signInHost(phone, 'ada@example.org');
  const playlist = { name: 'Living room', type: 'M3U', url: 'http://127.0.0.1:1/', preValidated: true };
  await ada.call('POST /playlists?pre_validated=1', playlist);

  // Set before the television opens, so that its first request for a code is refused.
  await setWeather('/tv/pair', 429);
  const tv = await openTelevision(browser);
  await expect(tv.getByRole('alert')).toHaveText(/Too many requests/);
  // The keys reach the button that asks again, after which a code appears.
  for (const key of ['ArrowLeft', 'Enter']) await tv.keyboard.press(key);
  const code = tv.getByText(/^[A-Z\d]{4}-[A-Z\d]{4}$/);
  const first = await code.textContent();
  // The backend forgot it: the television shows another one by itself.
  await setWeather(`/tv/pair/${first}/status`, 404);
  await expect(code).not.toHaveText(first!);
  const shown = await code.textContent();
  const link = await readQrPicture(tv);
  // Picture and text must change together: the link carries the new code, not the forgotten one.
  expect(new URL(link).searchParams.get('code')).toBe(shown);

  // Somebody has begun to type in the meantime.
  for (const key of ['ArrowDown', 'ArrowDown', 'ArrowDown', 'Enter']) await tv.keyboard.press(key);
  await expect(tv.getByRole('heading', { name: 'Create your account' })).toBeVisible();

  const handheld = await openPhone(browser);
  await expect(handheld.getByRole('button', { name: 'Me', exact: true })).toBeVisible();
  await phone.openLink(link);
  await expect(handheld.getByRole('textbox', { name: 'Code on the television' })).toHaveValue(shown!);
  // After two more polls the television is still waiting.
  await tv.waitForTimeout(6500);
  await expect(code).toHaveText(shown!);

  // With a second profile the television has to ask who is watching, and that question holds back
  // the hint checked below.
  await ada.call('POST /profiles', { name: 'Kid' });
  await handheld.getByRole('button', { name: 'Pair a television' }).tap();
  await expect(handheld.getByText('Your television is connected')).toBeVisible();
  await expect(tv.getByText('Hold OK on a profile')).toBeVisible();
  // The hint about the pairing waits until nothing is asked any more.
  const hint = tv.getByText('Your devices are in sync');
  await expect(hint).toHaveCount(0);
  await expect(tv.locator(':focus')).toHaveAccessibleName('Main');
  await tv.keyboard.press('Enter');
  await expect(hint).toBeVisible();
  await expect(tv.getByRole('navigation')).toBeVisible();
  // The form begun before the pairing must not come back.
  await expect(tv.getByRole('heading', { name: 'Create your account' })).toHaveCount(0);
  await handheld.getByRole('button', { name: 'Done' }).tap();

  // Its session is its own: it outlives that of the phone, and a restart.
  await handheld.getByRole('button', { name: 'Me', exact: true }).tap();
  await handheld.getByRole('button', { name: 'My account' }).tap();
  await handheld.getByRole('button', { name: 'Sign out' }).tap();
  await handheld.getByRole('dialog').getByRole('button', { name: 'Sign out' }).last().tap();
  await expect(handheld.getByRole('button', { name: 'Sign in' })).toBeVisible();
  // The phone has signed out by now. If the television depended on that session, or kept its own
  // in memory alone, the navigation would be missing after this.
  await television.restart();
  await tv.goto(television.address);
  await expect(tv.getByRole('navigation')).toBeVisible();
});
