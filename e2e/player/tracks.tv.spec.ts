/*
 * Changes a film's sound, subtitles, timing and speed with the keys of a remote, then plays the
 * film again to see what was kept. Focus moves by arrow keys from wherever the last step left it,
 * so the steps depend on their order. Each result is read from the player's properties as text,
 * which is why numbers carry six decimals.
 */
import type { Page } from '@playwright/test';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';
import { play, propertyOf } from './film_page.ts';
import { focused, moveTo, openOption, startWithRemote } from './film_remote.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));

const expectProperty = (page: Page, property: string, value: string) =>
  expect.poll(() => propertyOf(page, property)).toBe(value);
/**
 * The names are stops on the way down, and Enter is pressed on the last one only.
 */
async function choose(page: Page, ...names: string[]) {
  for (const name of names) await moveTo(page, 'ArrowDown', name);
  await page.keyboard.press('Enter');
}

test('by keys a film gets another sound, subtitles, speed and timing', async ({ page, host }) => {
  await startWithRemote(page, host, 'television');
  const film = { filmId: 12, trackChoiceKeys: ['movie:12'] };
  await play(page, film);
  await expectProperty(page, 'current-tracks/audio/lang', 'eng');

  await openOption(page, 'Audio and subtitles');
  // The list opens on the track that is playing, so the other language lies above it.
  await expect(focused(page)).toHaveText('English');
  await moveTo(page, 'ArrowUp', 'Français');
  await page.keyboard.press('Enter');
  await expectProperty(page, 'current-tracks/audio/lang', 'fra');
  // Passing `Off` first leaves the list of sounds, where `Français` occurs as well, and reaches
  // the subtitles.
  await choose(page, 'Off', 'Français');
  await expectProperty(page, 'current-tracks/sub/lang', 'fra');

  await choose(page, 'Sound and subtitle timing');
  await choose(page, '+0.1 s');
  await expectProperty(page, 'sub-delay', '0.100000');
  // The subtitle delay has focus first, and the sound's delay lies to its left.
  await page.keyboard.press('ArrowLeft');
  await choose(page, '+0.5 s');
  await expectProperty(page, 'audio-delay', '0.500000');
  await page.keyboard.press('Escape');

  const speed = page.getByRole('button', { name: '1x' });
  await speed.focus();
  await speed.press('Enter');
  await expectProperty(page, 'speed', '1.250000');

  await page.evaluate(() => watch.page.exitPlayer());
  // The same film with the same choice key must come back with its languages and its delay.
  await play(page, film);
  await expectProperty(page, 'current-tracks/audio/lang', 'fra');
  await expectProperty(page, 'current-tracks/sub/lang', 'fra');
  await expectProperty(page, 'audio-delay', '0.500000');
});
