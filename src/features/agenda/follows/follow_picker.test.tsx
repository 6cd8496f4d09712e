/*
 * These tests drive the follow picker, its confirm sheet and the television follow screen through
 * rendered buttons, against a demo account whose backend can be told to fail. Each test opens or
 * is given an account, sets the failures through `weather`, renders, taps, and then checks the
 * pressed states, the focus or what `GET /follows` returns. Failures have to be registered before
 * the request they are meant for, so most are set before rendering. Where a change is saved
 * without the test holding its promise, the check polls until the state arrives.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { BUILT_IN_PICKS, suggestionOfPick } from '../data/built_in_picks.ts';
import { showFollowConfirmSheet } from './follow_confirm_sheet.tsx';
import { FollowPickerStep } from './follow_picker_screen.tsx';
import { openTvFollowScreen } from './tv/tv_follow_screen.tsx';

/**
 * The same competition that a search for "meridian" finds, so a follow posted from this and a
 * search result have to be recognised as one.
 */
const LEAGUE = {
  entityType: 'competition',
  sport: 'football',
  source: 'thesportsdb',
  externalId: 'demo-c0',
  name: 'Meridian League',
};
/**
 * Waits until at least one such button exists, then takes the first, because one name can stand on
 * several tiles at once.
 */
const tap = async (name: string | RegExp) =>
  fireEvent.click((await screen.findAllByRole('button', { name }))[0]!);

it('follows a search result, takes back an alert that the backend refuses, and unfollows', async () => {
  const account = await openDemoAccount();
  // Fails a single time, so the first search shows the error and the tap on "Try again" reaches a
  // working backend. The spaces around the initial query also check that it is trimmed.
  account.weather.on('/follows/search', { status: 500, times: 1 });
  const { call, weather, services } = await renderSignedIn(<FollowPickerStep initialQuery=" meridian " />, {
    account,
  });
  await tap('Try again');
  await tap('Meridian League');
  const finalScore = await screen.findByRole('button', { name: /Final score/, pressed: false });
  // The sheet has to show a match before the alert is touched, either with its time, as in " at
  // 18:30", or with its score, as in " 2 – 1".
  await screen.findByText(/ (at \d\d:\d\d|\d+ – \d+)$/);

  // From here on changes are refused. The button must turn pressed at once, before the answer, and
  // fall back when the refusal arrives.
  weather.on('/follows/', { method: 'PATCH', status: 500 });
  fireEvent.click(finalScore);
  expect(finalScore.getAttribute('aria-pressed')).toBe('true');
  await screen.findByText('Something went wrong. Please try again.');
  await waitFor(() => expect(finalScore.getAttribute('aria-pressed')).toBe('false'));
  // The store has to be rolled back as well as the button. Matching against an array of one also
  // proves that there is still exactly one follow.
  await waitFor(() =>
    expect(services.agendaStore.follows).toMatchObject([{ settings: { finalScore: false } }]),
  );

  await tap('Unfollow');
  // The result stays in the list after the unfollow and has to lose its pressed state without a
  // new search.
  await screen.findByRole('button', { name: 'Meridian League', pressed: false });
  expect((await call('GET /follows')).data.follows).toEqual([]);
});

it('searches although the follows could not be loaded, and leaves alone what is followed already', async () => {
  const account = await openDemoAccount();
  await account.call('POST /follows', LEAGUE);
  // The list of follows fails while the search keeps answering, so the pressed state below can
  // come only from the `followed` flag of the result, not from a matching follow.
  account.weather.on('/api/follows', { status: 500 });
  account.weather.on('/follows/search', {});
  const { services } = await renderSignedIn(<FollowPickerStep initialQuery="meridian" />, { account });
  const follow = vi.spyOn(services.followEditor, 'follow');
  fireEvent.click(await screen.findByRole('button', { name: 'Meridian League', pressed: true }));
  expect(follow).not.toHaveBeenCalled();
  expect(screen.queryByText('Something went wrong. Please try again.')).toBeNull();
});

it('reports a change whose request outlives the sheet', async () => {
  const account = await openDemoAccount();
  await account.call('POST /follows', LEAGUE);
  const { services } = await renderSignedIn(null, {
    account,
    prepare: (s) => s.agendaStore.refreshFollows(),
  });
  // The promise is kept rather than awaited, since it settles after the buttons of the sheet have
  // been pressed.
  const outcome = showFollowConfirmSheet(services, services.agendaStore.follows[0]!);
  const alert = await screen.findByRole('button', { name: /15 minutes before/ });
  fireEvent.click(alert);
  // Pressed straight after the alert, without waiting for its request, so the outcome must still
  // include that change.
  fireEvent.click(screen.getByRole('button', { name: 'Done' }));
  expect((await outcome)?.settings.alertBefore).toBeNull();
});

it('asks for the follows again on a television rather than follow what is followed', async () => {
  const account = await openDemoAccount();
  const pick = BUILT_IN_PICKS.find(({ name }) => name === 'Benfica')!;
  await account.call('POST /follows', suggestionOfPick(pick, null));
  account.weather.on('/api/follows', { status: 500 });
  const { services } = await renderSignedIn(null, { account, launch: { isTelevision: true } });
  void act(() => void openTvFollowScreen(services));
  const retry = await screen.findByRole('button', { name: 'Try again' });
  // Lifts the failure before the retry. The follow then becomes known, and the tap removes it; an
  // empty list at the end shows that the tap did not follow a second time.
  account.weather.clear();
  fireEvent.click(retry);
  await tap('Benfica');
  await vi.waitFor(async () => expect((await account.call('GET /follows')).data.follows).toEqual([]));
});

it('offers on a television first what the backend has matches for', async () => {
  const { services, call } = await renderSignedIn(null, { launch: { isTelevision: true } });
  void act(() => void openTvFollowScreen(services));
  const first = await screen.findByRole('button', { name: 'Meridian League' });
  // `querySelector` returns the first card in document order, so this checks the position of the
  // suggestion and not just its presence.
  expect(document.querySelector('[data-card]')!.contains(first)).toBe(true);
  first.focus();
  fireEvent.click(first);
  await vi.waitFor(async () => expect((await call('GET /follows')).data.follows).toHaveLength(1));
  // Compares the element itself: a card that was mounted anew after the follow would lose the
  // focus and fail here.
  expect(document.activeElement).toBe(first);
});

it('keeps the focus in the row of suggestions when the first follow moves to a row above it', async () => {
  await renderSignedIn(<FollowPickerStep />, { launch: { isTelevision: true } });
  const suggestion = await screen.findByRole('button', { name: 'Coastal Hoops', pressed: false });
  suggestion.focus();
  fireEvent.click(suggestion);
  const followed = await screen.findByRole('button', { name: 'Coastal Hoops', pressed: true });
  // The tile that was pressed leaves the suggestions once it is followed, so the focus has to land
  // on another button, and not on the new tile in the row above.
  await waitFor(() => expect(document.activeElement?.role).toBe('button'));
  expect(document.activeElement).not.toBe(followed);
});
