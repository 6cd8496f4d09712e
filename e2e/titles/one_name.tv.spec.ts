/*
 * Follows films with names in several languages through the television by remote keys: along the
 * rail of begun films, into the player and back, then through the search. beginFilms supplies the
 * films, and their order decides where the focus starts and ends in the rail. The search then
 * checks that every name of a film leads to the same title and picture.
 */
import { expectMovingPicture } from '../support/moving_picture.ts';
import { expect, test } from '../support/signed_in.ts';
import { beginFilms, pictureOf } from './films_of_other_languages.ts';

test('films of other languages have one name and one picture from the home to the player, and are found by each name', async ({
  page,
  app,
}) => {
  test.slow();
  const films = await beginFilms(app);
  const focused = page.locator(':focus');
  const begun = page.getByRole('region', { name: 'Continue watching' });
  // Looks before it presses, so a target that already has the focus is not passed. After a press
  // the focus gets 300 ms to arrive, then the next try follows at once.
  const pressUntil = (key: string, target: typeof focused) =>
    expect(async () => {
      if ((await target.and(focused).count()) === 0) await app.press(key);
      await expect(target.and(focused)).toHaveCount(1, { timeout: 300 });
    }).toPass({ intervals: [0] });

  // A name that a busy machine finds too late shows when the tile is drawn again.
  await expect(async () => {
    await app.open();
    await expect(begun).toBeAttached();
    await pressUntil('ArrowDown', begun.getByRole('button'));
    for (const { name } of films.toReversed()) {
      await expect(focused).toHaveAccessibleName(name, { timeout: 10_000 });
      // No key follows the last name, which leaves the focus on films[0], the film that was begun
      // first. The Enter below opens exactly that one.
      if (name !== films[0]!.name) await app.press('ArrowRight');
    }
  }).toPass();

  // The television opens the page of the film, which then plays.
  const { name } = films[0]!;
  const heading = page.getByRole('heading', { level: 1, name, exact: true });
  await app.press('Enter');
  await expectMovingPicture(page);
  await expect(heading.first()).toBeAttached();
  await app.press('Escape');
  await expect(page.locator('canvas')).toHaveCount(0);
  await expect(focused).toHaveText(/^Resume/);
  await expect(heading).toBeAttached();
  // It comes first now, and the focus has moved with it.
  await app.press('Escape');
  await expect(begun.getByRole('button').first()).toHaveAccessibleName(name);
  await expect(focused).toHaveAccessibleName(name);

  await app.openTab('Search');
  await expect(page.getByRole('button', { name: /^Film, series/ })).toBeFocused();
  await app.press('Enter');
  const match = page.getByRole('region', { name: 'Best match' });
  for (const film of films) {
    const pictures = new Set<string>();
    for (const text of film.names) {
      // Selects the previous text, so that typing replaces it instead of adding to it.
      await app.press('Control+A');
      await page.keyboard.type(text);
      await expect(match, text).toContainText(film.name);
      pictures.add(await pictureOf(match));
    }
    // The set drops duplicates, so a size of 1 means that all names of the film led to one
    // picture.
    expect(pictures.size, film.name).toBe(1);
  }
});
