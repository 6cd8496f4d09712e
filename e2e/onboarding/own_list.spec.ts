/*
 * Serves a small M3U list from a server inside the test, adds it by touch as a new user's first
 * playlist, and checks the home and the library against the same table of films. Names found on
 * screen are compared with that table, so a title from elsewhere would fail in the hero.
 */
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { signIn, tap } from '../support/by_touch.ts';
import { expect, test } from '../support/new_device.ts';

/**
 * Each name must end in a space and a year in brackets, seven characters that are cut off further
 * down.
 */
const FILMS = [
  ['HORROR', 'It (2017)'],
  ['DRAMA', 'The Promise (2016)'],
  ['SCI-FI', 'Inception (2010)'],
  ['SCI-FI', 'Arrival (2016)'],
  ['DRAMA', 'Whiplash (2014)'],
  ['COMEDY', 'Barbie (2023)'],
  ['DRAMA', 'Moonlight (2016)'],
  ['DRAMA', 'Roma (2018)'],
  ['COMEDY', 'Paddington (2014)'],
  ['HORROR', 'The Witch (2015)'],
  ['SCI-FI', 'Gravity (2013)'],
  ['DRAMA', 'Her (2013)'],
] as const;

test('an own list is ready at once, and everything on the home is in it', async ({ page, host }) => {
  const server = createServer(({ url, headers }, response) => {
    const entries = FILMS.map(([group, name], index) => {
      // Taking the host from the request makes the entries point back to this server, whatever
      // port it was given.
      const at = `http://${headers.host}/movie/${index}`;
      return `#EXTINF:-1 group-title="${group}" tvg-logo="${at}.jpg",${name}\n${at}.mp4\n`;
    });
    if (url === '/list.m3u') response.end(`#EXTM3U\n${entries.join('')}`);
    else response.writeHead(404).end();
  });
  // Port 0 lets the system pick a free one, and the address can be read only once the server is
  // listening.
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;

  await signIn(page, host, 'ada@example.org');
  await tap(page, 'M3U');
  await page.getByRole('textbox').first().fill(`http://127.0.0.1:${port}/list.m3u`);
  await tap(page, 'Add playlist');
  // No step asks for films, series, actors or teams, of which the application knows none.
  await expect(page.getByText('Your playlist is ready')).toBeVisible();
  await tap(page, 'Start watching');

  const hero = page.getByRole('article').filter({ hasText: 'New in your playlist' });
  // "It (2017)" becomes "It". The pattern below is anchored at both ends, or so short a name would
  // also match inside a longer one.
  const names = FILMS.map(([, film]) => film.slice(0, -7));
  await expect(hero.getByRole('button').first()).toHaveAccessibleName(new RegExp(`^(${names.join('|')})$`));
  await tap(page, 'Watch');
  // The hero may have moved on to its next film.
  expect(names).toContain(await page.getByRole('heading', { level: 1 }).last().innerText());
  await page.goBack();

  await tap(page, 'Films');
  for (const film of ['Arrival', 'The Promise'])
    await expect(page.getByRole('button', { name: film, exact: true }).first()).toBeVisible();
  await page.getByRole('region', { name: 'New releases' }).getByRole('button', { name: 'See all' }).tap();
  await expect(page.getByRole('heading', { name: 'All films' })).toBeVisible();
  // Barbie is sixth in the list but has the latest year of the twelve. This assertion doesn't
  // scroll, so the film must already be in view.
  await expect(page.getByRole('button', { name: 'Barbie', exact: true })).toBeInViewport();
  server.close();
});
