/*
 * Carries one piece of feedback across two devices. A television page, driven by keys, is paired
 * through the signed-in app and sends a reason; the link in its image then opens on the phone
 * page, which adds a text. Both requests are read back from the same backend record, the
 * television's at index 0 and the phone's at index 1, so the order of the steps matters.
 */
import type { Page } from '@playwright/test';
import { navigationOf, openRailItem } from '../support/rail.ts';
import { expect, test } from '../support/signed_in.ts';

/** Presses the key until the control has the focus. */
async function moveTo(page: Page, key: string, name: string | RegExp) {
  // Press and check are retried together, so a key that the page was not ready for costs one more
  // round. The press comes first: a control that already has the focus still gets one.
  await expect(async () => {
    await page.keyboard.press(key);
    await expect(page.getByRole('button', { name }).and(page.locator(':focus'))).toHaveCount(1, {
      timeout: 200,
    });
  }).toPass({ intervals: [0] });
}

test('sends a reason from the television and continues on the phone', async ({
  page,
  app,
  host,
  backend,
  browser,
}) => {
  const television = await host.startSecondDevice(['--tv']);
  const context = await browser.newContext({
    viewport: { width: 1280, height: 720 },
    isMobile: false,
    hasTouch: false,
  });
  const feedback = () => backend.requests.filter(({ call }) => call === 'POST /api/feedback');
  try {
    const tv = await context.newPage();
    await tv.goto(television.address);
    // The locator matches once data-empty is gone, so reading the text waits for a real pairing
    // code.
    const code = tv.locator('output:not([data-empty])');
    await app.call(`POST /tv/pair/${await code.textContent()}/validate`);
    await expect(navigationOf(tv)).toBeVisible();
    await openRailItem(tv, 'Settings');
    await expect(tv.locator('[data-tab=settings] [role=button]:focus')).toHaveCount(1);
    await moveTo(tv, 'ArrowDown', /^Help/);
    await expect(tv.getByText('Send feedback')).toBeVisible();
    await moveTo(tv, 'ArrowRight', /Send feedback/);
    await tv.keyboard.press('Enter');

    await expect(tv.getByRole('button', { name: 'I could not add my playlist' })).toBeFocused();
    await moveTo(tv, 'ArrowRight', 'Playback problem');
    await tv.keyboard.press('Enter');
    await expect(tv.getByRole('button', { name: 'Close' })).toBeFocused();
    expect(feedback()[0]!.body).toContain('"source":"tv_settings","kind":"bug","reasons":["playback"]');

    // The image carries its link as its accessible name, so the picture needs no decoding.
    const link = (await tv.getByRole('img', { name: /feedback/ }).getAttribute('aria-label'))!;
    await app.open();
    await host.openLink(link);
    await expect(page.getByText('Carry on with the feedback from your TV')).toBeVisible();
    await page.getByRole('textbox').fill('It stutters');
    await page.getByRole('button', { name: 'Send', exact: true }).click();
    await expect(page.getByText('your feedback was sent')).toBeVisible();
    const handoffCode = new URL(link).searchParams.get('code');
    expect(feedback()[1]!.body).toContain(`"screen":"tv_qr_app"},"handoffCode":"${handoffCode}"`);
  } finally {
    // The test made this context itself, so it must close it, also after a failure.
    await context.close();
    await television.stop();
  }
});
