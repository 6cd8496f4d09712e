/*
 * Checks which streams a match page offers, how long its details are kept, and when it offers to
 * follow a team or to be reminded. The first tests work on small events built by `liveOn`,
 * `channel` and `version`. The later ones render whole pages for a demo account, and delay or fail
 * its requests through `account.weather` to see what the page shows meanwhile.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { openDemoAccount, renderSignedIn } from '#app/testing/render_signed_in.tsx';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import type { ChannelVersion } from '#provider/catalogue/records.ts';
import { withWatch } from '../data/channels/where_to_watch.ts';
import { parseMatchDetail, parseSportsEvent } from '../data/read_records.ts';
import { type EventChannel, entryOfEvent } from '../data/records.ts';
import { MatchDetailCache } from './match_detail_cache.ts';
import { WhereToWatchCard } from './touch/match_cards.tsx';
import { MatchDetailView } from './touch/match_detail_view.tsx';
import { TvMatchDetailScreen } from './tv/tv_match_detail_screen.tsx';
import { channelShortLabel, matchWatchOptions } from './watch_options.ts';

/**
 * The defaults describe a listed channel of unknown quality that is no replay, so each test names
 * only what differs.
 */
const channel = (streamId: number, more: Partial<EventChannel> = {}): EventChannel => ({
  name: `Channel ${streamId}`,
  streamId,
  quality: null,
  probable: false,
  replay: false,
  ...more,
});
const liveOn = (...channels: EventChannel[]) => ({
  ...parseSportsEvent({ id: 'm', status: 'live', teams: { home: 'Owls', away: 'Larks' } })!,
  channels,
});
/**
 * The cast allows a version with just these four fields.
 */
const version = (streamId: number, quality: string, isBackup = false) =>
  ({ streamId, quality, label: quality, isBackup }) as ChannelVersion;

it.each([
  ['a listed stream first', [channel(9)], ['9 HD', '7 FHD']],
  ['a guessed channel from its best stream', [channel(9, { probable: true })], ['7 FHD', '9 HD']],
  ['each stream once', [channel(7, { quality: 'uhd' }), channel(9), channel(1)], ['7 UHD', '9 HD', '1 null']],
])('offers %s, and no backup', (_, channels, expected) => {
  // Streams 7, 8 and 9 are versions of one channel, and 8 is the backup that no row may offer. A
  // listed 9 stays ahead of the better 7, but a probable 9 gives way to it. In the last row the
  // event's own "uhd" replaces FHD for 7, and stream 1, which has no held channel, has the quality
  // null.
  const held = { streamId: 7, versions: [version(7, 'FHD'), version(8, 'FHD', true), version(9, 'HD')] };
  const options = matchWatchOptions(withWatch(liveOn(...channels), null, 'FR'), (streamId) =>
    streamId === 1 ? null : held,
  );
  expect(options.map(({ streamId, quality }) => `${streamId} ${quality}`)).toEqual(expected);
});

it('names a channel number only once in a short label', () => {
  // The final number survives the shortening, while a single long word is cut to five letters.
  expect(['M6', 'Arena Sports 1', 'Velrador'].map(channelShortLabel)).toEqual(['M6', 'Arena 1', 'Velra']);
});

it('calls a stream without a named quality another channel only when it is one', async () => {
  const event = withWatch(liveOn(channel(9), channel(1)), null, 'FR');
  const held = {
    streamId: 9,
    versions: [version(9, 'FHD'), version(8, 'HD'), { ...version(7, 'SD'), label: '' }],
  };
  // Stream 7 has an empty label but belongs to the held channel, so its line must not say "Another
  // channel". Only stream 1, for which nothing is held, gets that text.
  const options = matchWatchOptions(event, (streamId) => (streamId === 9 ? held : null));
  await renderSignedIn(
    <WhereToWatchCard event={event} options={options} selected={options[0]!} onSelect={() => {}} />,
  );
  const lines = screen.getAllByRole('button').map((row) => row.querySelector('small')!.textContent);
  expect(lines).toEqual(['Live now', 'Same match in HD', 'Live now', 'Another channel']);
});

it('keeps a detail through a failed refresh, and only for its own playlist', async () => {
  const scope = { userId: 'u', profileId: null, playlistId: 'a', language: 'en' };
  // The first request gets a detail and each later one null, which stands for a failed refresh.
  const fetchLiveMatch = vi
    .fn()
    .mockResolvedValueOnce(parseMatchDetail({ id: 'm' }))
    .mockResolvedValue(null);
  // The cache gets the scope through a function, so the change to `playlistId` further down
  // reaches it.
  const cache = new MatchDetailCache({ fetchLiveMatch, fetchBroadcast: async () => null }, () => scope);
  const { signal } = new AbortController();
  await cache.loadMatchDetail('m', signal);
  await cache.loadMatchDetail('m', signal);
  expect(cache.get('m')?.detail).toBeTruthy();
  // Without an earlier detail, the null answer is stored as well: the entry counts as fresh and
  // its detail is null.
  await cache.loadMatchDetail('bare', signal);
  expect([cache.isFresh('bare'), cache.get('bare')]).toMatchObject([true, { detail: null }]);

  // The playlist changes while this request is under way, so its answer must not appear under
  // playlist "b".
  const late = cache.loadMatchDetail('m', signal);
  scope.playlistId = 'b';
  await late;
  expect(cache.get('m')).toBeNull();
});

it('starts at the channel that is not a replay, and forgets the channels when the playlist changes', async () => {
  const account = await openDemoAccount();
  const other = await addTestPlaylist(
    account.call,
    demoPlaylist(account.embedded.provider.address, { name: 'Other', type: 'M3U' }),
  );
  // Makes the account's own playlist the active one, so that the later switch to `other` is a real
  // change.
  await account.call(`PUT /playlists/${account.playlistId}/set-active`);
  const entry = entryOfEvent(liveOn(channel(90_001, { replay: true }), channel(90_002), channel(90_003)));
  const { services } = await renderSignedIn(<MatchDetailView entry={entry} layout="screen" />, { account });
  // The mock replaces the tuning, so the test sees only which stream was asked for.
  const tune = vi.spyOn(services.liveTuner, 'tuneAfterLookup').mockResolvedValue('unavailable');
  fireEvent.click(screen.getByText('Channel 90001'));
  // `getByRole` throws when nothing matches, so this line is a check in itself: 90002 is the first
  // channel that is no replay.
  screen.getByRole('button', { name: 'Watch on Channel 90002' });
  fireEvent.click(screen.getByText('Channel 90003'));
  fireEvent.click(screen.getByRole('button', { name: 'Watch on Channel 90003' }));
  expect(tune.mock.lastCall?.[0].streamId).toBe(90_003);

  await act(() => services.playlistSwitcher.switchPlaylist(other));
  expect(screen.queryByText(/Channel 9000/)).toBeNull();
});

it('offers to follow a team of a match that nobody follows, and then to be reminded', async () => {
  // Both matches share the made-up away team, so only "Real Madrid" is a name that the search
  // should find.
  const tonight = (home: string) => {
    const event = { id: home, status: 'tonight', sport: 'football', teams: { home, away: 'Qxzq' } };
    return <MatchDetailView entry={entryOfEvent(parseSportsEvent(event)!)} layout="screen" />;
  };
  const { services } = await renderSignedIn(
    <>
      {tonight('Real Madrid')}
      {tonight('Zzqx')}
    </>,
  );
  const search = vi.spyOn(services.followEditor, 'findCandidate');
  fireEvent.click(await screen.findByRole('button', { name: 'Follow Real Madrid' }));
  await screen.findByRole('heading', { name: 'You follow Real Madrid' });
  await waitFor(() => expect(services.agendaStore.follows).toMatchObject([{ name: 'Real Madrid' }]));
  // Exactly one reminder text: the page of the other match must not offer one.
  expect(screen.getAllByText(/^Remind(er on| me)$/)).toHaveLength(1);
  // The searches have to end first. While they run no name is offered yet, and the check below
  // would pass too early.
  await Promise.all(search.mock.results.map(({ value }) => value));
  expect(screen.queryByText(/^Follow (Zzqx|Qxzq)/)).toBeNull();
});

it('knows after a fresh start that a team is followed, without the agenda', async () => {
  const account = await openDemoAccount();
  const team = {
    entityType: 'team',
    sport: 'football',
    source: 'thesportsdb',
    externalId: '7',
    name: 'Owls',
  };
  const { follow } = (await account.call('POST /follows', team)).data;
  await account.call(`PATCH /follows/${follow.id}`, { settings: { alertBefore: 15 } });
  // Held before the pages render, so that they start without knowing the follows.
  const follows = account.weather.hold('/api/follows');
  const event = { id: 'm', status: 'tonight', sport: 'football', teams: { home: 'Owls', away: 'Larks' } };
  // `followIds` ties the match to the follow that was just created.
  const entry = { ...entryOfEvent(parseSportsEvent(event)!), followIds: [follow.id] };
  const pages = (
    <>
      <MatchDetailView entry={entry} layout="screen" />
      <TvMatchDetailScreen entry={entry} />
    </>
  );
  await renderSignedIn(pages, { account });
  // Waits until the request is really pending, so the next check looks at the state in between.
  await follows.arrived;
  // The television's button has its place, but names nobody yet.
  expect(screen.queryByText(/^(Follow .|Remind)/)).toBeNull();
  follows.release();
  await screen.findByText('Reminder on');
});

it('keeps the offer to follow a team when the search for it gets no answer', async () => {
  const event = {
    id: 'm',
    status: 'tonight',
    sport: 'football',
    teams: { home: 'Real Madrid', away: 'Zzqx' },
  };
  const account = await openDemoAccount();
  // Must be set before the page renders, because the page searches for the team by itself.
  account.weather.on('/follows/search', { status: 503 });
  const view = <MatchDetailView entry={entryOfEvent(parseSportsEvent(event)!)} layout="screen" />;
  const { services } = await renderSignedIn(view, { account });
  const show = vi.spyOn(services.toasts, 'show');
  // The button is there although the search failed. Pressing it searches again, fails again and
  // shows a toast.
  fireEvent.click(await screen.findByRole('button', { name: 'Follow Real Madrid' }));
  await waitFor(() => expect(show).toHaveBeenCalled());
  // With the failure lifted, the same button must work, so the failed attempt may not have removed
  // or blocked it.
  account.weather.clear();
  fireEvent.click(screen.getByRole('button', { name: 'Follow Real Madrid' }));
  await screen.findByRole('heading', { name: 'You follow Real Madrid' });
});
