/*
 * Goes through the set-up on a television, where a form sent over HTTP stands in for the browser
 * of a second device and the remote does the rest. The playlist is sent incomplete, then with a
 * wrong password, then correctly. After that the keys pick films, go forward and back, and pass
 * the remaining steps, before the backend is asked what was saved.
 */
import { finishSetUpByKeys } from '../support/set_up.ts';
import { expect, test } from '../support/signed_in.ts';

test.use({ demo: null });

test('a browser types the playlist, wrongly and then rightly, and the remote picks films', async ({
  page,
  app,
}) => {
  const focused = page.locator(':focus');
  const shownAddress = page.getByText(/\/type\//);
  /** Sends the page's form, and waits until the television has taken it and shows a new address. */
  async function type(fields: Record<string, string>) {
    // Read before sending, because an accepted form replaces the address.
    const address = (await shownAddress.textContent())!;
    const send = () => fetch(`http://${address}`, { method: 'POST', body: new URLSearchParams(fields) });
    expect((await send()).status).toBe(200);
    // An address takes one form only, so the same request must fail the second time. Waiting for
    // the new address keeps the next call from using the spent one.
    expect((await send()).status).toBe(404);
    await expect(shownAddress).not.toHaveText(address);
  }

  await page.goto('/');
  await expect(focused).toHaveText('A link (M3U)');
  await type({ username: 'demo' });
  await expect(page.getByRole('alert')).toContainText('sent no address');

  // Only the first request is held back for eight seconds. The correct entry can thus arrive while
  // the wrong one is still being checked, and isn't delayed itself.
  await app.weather.on('/api/playlists', { method: 'POST', lateMs: 8000, times: 1 });
  await type({ host: app.demoAddress, username: 'demo', password: 'wrong' });
  await expect(page.getByText('Checking with your provider…')).toBeVisible();
  await type({ text: `Here it is: ${app.demoAddress}/get.php?username=demo&password=demo, enjoy` });
  await expect(page.getByRole('heading', { name: 'Which films do you love?' })).toBeVisible();

  await expect(focused).toHaveAttribute('aria-pressed', 'false');
  // Picks the focused film, its right neighbour and one two rows below, which makes "3 of 10".
  await app.press('Enter', 'ArrowRight', 'Enter', 'ArrowDown', 'ArrowDown', 'Enter');
  await expect(page.getByText('3 of 10')).toBeVisible();
  const moveToButtons = () =>
    // The number of rows below the focus varies.
    expect(async () => {
      // Looks before pressing, so a focus that is already on a button stays there.
      if (!/^(Skip|Continue)$/.test((await focused.textContent())!)) await app.press('ArrowDown');
      await expect(focused).toHaveText(/^(Skip|Continue)$/, { timeout: 500 });
    }).toPass({ intervals: [0] });
  // Keys do nothing during a page turn.
  const pressUntil = (key: string, heading: string) =>
    expect(async () => {
      // A key lost in a page turn is pressed again. The long wait keeps a slow page from getting a
      // second press.
      await app.press(key);
      await expect(page.getByRole('heading', { name: heading })).toBeVisible({ timeout: 5000 });
    }).toPass();
  await moveToButtons();
  await app.press('ArrowRight');
  await expect(focused).toHaveText('Continue');
  await pressUntil('Enter', 'Which series do you love?');
  await pressUntil('Escape', 'Which films do you love?');
  // What was saved is still picked.
  await expect(page.getByText('3 of 10')).toBeVisible();

  for (const next of ['Which series do you love?', 'Who are your favourite actors?', 'Who do you support?']) {
    await moveToButtons();
    await pressUntil('Enter', next);
  }
  const search = page.getByRole('textbox');
  await search.fill('zzzzz');
  await expect(page.getByText(/zzzzz/)).toBeVisible();
  await app.press('ArrowDown');
  await expect(focused).toHaveText('Skip');
  await finishSetUpByKeys(page);
  await expect(page.getByRole('navigation').first()).toBeVisible();
  // The films step was passed twice, yet the three picks must be stored once.
  expect((await app.call('GET /favorites/vod')).data.movies.data).toHaveLength(3);
});
