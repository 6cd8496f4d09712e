/*
 * Takes a new user by touch through the whole set-up, from a pasted message to the finished home.
 * The provider refuses its player API and the favourites are saved slowly, while the requests
 * recorded at the backend show which way the application took and what it sent. A reload in the
 * middle and one at the end check that the progress is kept.
 */
import { button, signIn, tap } from '../support/by_touch.ts';
import { expect, test } from '../support/new_device.ts';
import { finishSetUp } from '../support/set_up.ts';

test('a pasted message becomes the first playlist, and the picks survive a search and a slow backend', async ({
  page,
  context,
  host,
  backend,
}) => {
  const storm = (body: object) =>
    fetch(`${host.services}/weather`, { method: 'POST', body: JSON.stringify(body) });
  const bodiesOf = (path: string) =>
    backend.requests.filter(({ call }) => call === `POST /api${path}`).map(({ body }) => JSON.parse(body));
  await context.grantPermissions(['clipboard-read', 'clipboard-write'], { origin: host.origin });
  await signIn(page, host, 'ada@example.org');
  const provider = await (await fetch(`${host.services}/weather/provider`)).text();
  // With the player API refused, the playlist has to be added as plain M3U, seen below as
  // "m3u_fallback" and "added m3u".
  await storm({ place: '/player_api.php', status: 403 });
  // Sent while the form is still empty, which accounts for the "form_invalid" event.
  await tap(page, 'Add playlist');
  // The full stop right after the password belongs to the sentence and must not end up in the
  // link.
  const message = `Hi Ada, your access: ${provider}/get.php?username=demo&password=demo. Enjoy!`;
  await page.evaluate((text) => navigator.clipboard.writeText(text), message);
  await tap(page, 'Paste');
  await expect(page.getByText('Link found')).toBeVisible();
  await tap(page, 'Add playlist');
  // A request can carry several events, so they are flattened into one list. An event without a
  // detail loses its trailing space: "playlist view".
  await expect
    .poll(() =>
      bodiesOf('/auth/onboarding-events')
        .flatMap(({ events }) => events)
        .map(({ step, action, detail = '' }) => `${step} ${action} ${detail}`.trim()),
    )
    .toEqual([
      'playlist view',
      'playlist form_invalid xtream',
      'playlist paste xtream',
      'playlist submit xtream',
      'playlist prevalidate m3u_fallback',
      'playlist added m3u',
      'playlist next',
      'movies view',
    ]);

  await page.reload();
  await expect(page.getByRole('heading', { name: 'Which films do you love?' })).toBeVisible();
  const tiles = page.getByRole('listitem').getByRole('button');
  const nameOf = async (index: number) => (await tiles.nth(index).innerText()).split('\n').at(-1)!;
  // Read before the search changes the grid, and in the order of picking: sixth tile, first,
  // second.
  const names = [await nameOf(5), await nameOf(0), await nameOf(1)];
  const search = page.getByPlaceholder('Search for a film');
  await search.fill(names[0]!);
  await button(page, names[0]!).tap();
  await expect(page.getByText('1 picked')).toBeVisible();
  await search.fill('');
  await tiles.nth(0).tap();
  await expect(button(page, 'Pick 1 more')).toBeDisabled();
  await tiles.nth(1).tap();
  await storm({ place: '/favorites/movies', lateMs: 2500 });
  await tap(page, 'Continue');
  await expect(page.getByRole('heading', { name: 'And which series?' })).toBeVisible();
  await finishSetUp(page);

  // One request for each pick, in the order of the taps. A lost, repeated or swapped film would
  // fail here, despite the late answers.
  expect(bodiesOf('/favorites/movies').map(({ title }) => title)).toEqual(names);
  await expect(page.getByRole('heading', { name: 'For you' })).toBeVisible();
  await page.reload();
  await expect(page.getByRole('heading', { name: 'For you' })).toBeVisible();
});
