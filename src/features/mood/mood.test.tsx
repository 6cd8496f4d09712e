import { fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import { openMoodResults, TvMoodPrompt } from './index.ts';
import { freeTextRequest, getMoodPick } from './services/mood_pick.ts';
import { findTitleShortcut, looksLikeTitle } from './services/title_shortcut.ts';

const pickOf = (changes: object) => ({
  tmdbId: 10_001,
  title: 'Far Away',
  type: 'MOVIE',
  year: 2020,
  ...changes,
});
const answerWith = (...items: object[]) => ({ body: JSON.stringify({ success: true, data: { items } }) });

it.each([
  ['Inception', true],
  ['Dune', false],
  ['something funny for the whole family', false],
])('takes "%s" for a title: %s', (wish, expected) => expect(looksLikeTitle(wish)).toBe(expected));

it('picks by mood and by the words of a wish, offers other titles at a reroll, and limits the rate', async () => {
  const { services } = await renderSignedIn();
  const ask = (changes: object, reroll = false) =>
    getMoodPick(services.http, { ...freeTextRequest(''), ...changes }, reroll);
  const titlesOf = (picks: { title: string }[]) => picks.map(({ title }) => title);
  const chills = await ask({ mood: 'chills' });
  const rerolled = await ask({ mood: 'chills' }, true);
  expect(new Set(titlesOf([...chills, ...rerolled])).size).toBeGreaterThan(15);
  expect(titlesOf(await ask({ mood: 'popcorn_night' }))).not.toEqual(titlesOf(chills));
  const wished = await ask({ prompt: 'Une série drôle' });
  expect(wished.map(({ kind, genres }) => [kind, genres.includes('35')])).toEqual(
    Array(10).fill(['series', true]),
  );

  const flood = await Promise.allSettled(Array.from({ length: 11 }, () => ask({})));
  expect(flood).toContainEqual({
    status: 'rejected',
    reason: expect.objectContaining({ retryAfter: expect.any(Number) }),
  });
});

it('counts a rate limit down and asks again, and shows a failure as one', async () => {
  const { services, weather } = await renderSignedIn();
  weather.on('/mood-pick', answerWith(pickOf({})));
  weather.on('/mood-pick', { status: 429, body: '{"retryAfter":3}', times: 1 });
  void openMoodResults(services, 'something funny for the whole family');
  await screen.findByText(/again in \d s/);
  await screen.findByRole('button', { name: /Far Away.*Not in your playlist/ }, { timeout: 20_000 });

  weather.on('/mood-pick', { status: 500 });
  fireEvent.click(screen.getByRole('button', { name: 'Other ideas' }));
  await screen.findByText('The suggestions could not be loaded.');
});

it('puts the playlist’s own title first on the television, and reminds of a missing one once', async () => {
  const { services, weather } = await renderSignedIn(null, { launch: { isTelevision: true } });
  await services.films.loadMovies();
  await vi.waitFor(() => expect(services.films.items).not.toHaveLength(0));
  const film = services.films.items.find(
    ({ name, tmdbId }) =>
      tmdbId && looksLikeTitle(name) && findTitleShortcut(services, name)?.tmdbId === tmdbId,
  )!;
  weather.on('/mood-pick', answerWith(pickOf({}), pickOf({ tmdbId: film.tmdbId, title: 'The same film' })));
  const setReminder = vi.spyOn(services.calendar, 'setReminder');
  void services.navigator.push(
    <TvMoodPrompt isActive initialWish={film.name} onClose={() => {}} />,
    fadeInRoute,
  );

  await screen.findByText('Far Away · 2020');
  const press = (key: string) => {
    fireEvent.keyDown(document.activeElement!, { key });
    fireEvent.keyUp(document.activeElement!, { key });
  };
  await waitFor(() => expect(document.activeElement!.textContent).toContain('In your playlist'));
  press('ArrowRight');
  expect(document.activeElement!.textContent).toContain('Far Away');
  press('Enter');
  await waitFor(() => expect(document.activeElement!.textContent).toContain('Reminder set'));
  press('Enter');
  expect(setReminder.mock.calls).toMatchObject([[{ tmdbId: 10_001, kind: 'movie' }]]);
});
