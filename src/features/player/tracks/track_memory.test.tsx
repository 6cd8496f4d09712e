/*
 * Tests the choice of tracks and the delays through whole player pages, with a scripted player
 * that records what it is asked to do. `viewer` holds the storage that several openings share, so
 * a test can choose on one page and look for the effect on the next. `emitTracks` reports a list
 * as a player would and returns the track calls that follow. Each check empties the record, so the
 * order of the checks is part of a test.
 */
import { describe, expect, it } from 'vitest';
import type { TrackChoice } from '#features/profiles';
import type { Track } from '#platform/contract.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { PlayerServices } from '../player_services.ts';
import { openTestPage, ScriptedPlayers, type TestPageOptions } from '../testing/test_page.ts';
import { ChannelLanguages } from './channel_languages.ts';
import { eraseTrackDelays } from './track_delays.ts';

const track = (kind: Track['kind'], id: string, language: string | null, title: string | null = null) =>
  ({ kind, id, language, title, isForced: false, isExternal: false }) as Track;
const ENGLISH = track('audio', '1', 'eng');
/**
 * The tests also use `fra` and `fr` for French. A choice must be found again under each of these
 * codes.
 */
const FRENCH = track('audio', '2', 'fre');

/** One viewer and device, on which several player pages open in turn. */
function viewer() {
  // `choices` holds what the profile records and `stored` what the device's preferences hold. Both
  // outlive a page, which is how one opening affects the next.
  const choices = new Map<string, TrackChoice>();
  const stored = new Map<string, unknown>();
  // An async function without an `await` runs to its end when called, so the map has changed as
  // soon as `set` or `remove` returns. The tests can therefore look at `stored` right after a
  // delay was shifted.
  const preferences = {
    getText: (key: string) => stored.get(key),
    getInteger: (key: string) => stored.get(key),
    keys: () => [...stored.keys()],
    set: async (key: string, value: unknown) => void stored.set(key, value),
    remove: async (key: string) => void stored.delete(key),
  } as unknown as PlayerServices['platform']['preferences'];
  // `ChannelLanguages` asks for the id through a callback, so a test can become another viewer by
  // changing it.
  const scope = { id: 'anna' };
  const open = async (launch: NonNullable<TestPageOptions['launch']>) => {
    // Each opening has its own player, which keeps the calls of two pages apart.
    const players = new ScriptedPlayers();
    const { page } = await openTestPage({
      launch,
      players,
      services: {
        platform: { createPlayer: players.createPlayer, preferences } as PlayerServices['platform'],
        profiles: {
          trackChoiceFor: (key: string) => choices.get(key) ?? null,
          recordTrackChoice: (key: string, choice: TrackChoice) => void choices.set(key, choice),
        } as PlayerServices['profiles'],
        streamAddresses: {
          resolveLiveStreamUrl: async () => null,
        } as unknown as PlayerServices['streamAddresses'],
        liveTv: { recordRecentChannel() {} } as unknown as PlayerServices['liveTv'],
        liveQuality: {
          isLiveAutoQualityActive: () => false,
          pickLiveVersion: async () => 1,
        } as unknown as PlayerServices['liveQuality'],
        channelLanguages: new ChannelLanguages({ preferences, scopeId: () => scope.id }),
      },
    });
    /** Returns the libmpv calls made since the previous check. */
    const takeCalls = async (what: string) => {
      // The timer fires after the pending promise callbacks, so calls that the page makes in them
      // are recorded, too.
      await new Promise((resolve) => setTimeout(resolve));
      // `splice(0)` takes out all calls, also those that do not begin with `what`, and a later
      // check cannot find them any more. An empty `what` returns everything.
      return players.asked.splice(0).filter((call) => call.startsWith(what));
    };
    // Without arguments it reports an empty list, which the tests use to begin a new opening on
    // the same page.
    const emitTracks = (...tracks: Track[]) => {
      players.tell({ kind: 'tracks', tracks });
      return takeCalls('track');
    };
    return { page, emitTracks, takeCalls, players };
  };
  return { open, scope, choices, stored, preferences };
}

describe('a film', () => {
  it('finds the chosen languages under other ids, also when they come late', async () => {
    const { open } = viewer();
    const first = await open({ kind: 'episode', trackChoiceKeys: ['series:s'] });
    expect(await first.emitTracks(ENGLISH, FRENCH)).toEqual(['track audio 1', 'track subtitle no']);
    first.page.parts.tracks.chooseAudio(FRENCH);
    first.page.parts.tracks.chooseSubtitle(track('subtitle', '1', 'fre'));
    await first.takeCalls('track');

    const next = await open({ kind: 'episode', trackChoiceKeys: ['series:s'] });
    const german = track('audio', '1', 'ger');
    // French is not there yet, so the only audio track plays without subtitles. The choice must
    // survive this and take effect when French arrives.
    expect(await next.emitTracks(german)).toEqual(['track audio 1', 'track subtitle no']);
    const all = [german, track('audio', '5', 'fra'), track('subtitle', '7', 'fr')];
    // The choice was made on tracks 2 and 1 with the code `fre`. It now matches `fra` with id 5
    // and `fr` with id 7, so the language decides and not the id.
    expect(await next.emitTracks(...all)).toEqual(['track audio 5', 'track subtitle 7']);
    // A repeated track list selects nothing again.
    expect(await next.emitTracks(...all)).toEqual([]);
  });

  it('lets no late track overrule the viewer, and begins anew with the next opening', async () => {
    const { open } = viewer();
    const { page, emitTracks, takeCalls } = await open({ trackChoiceKeys: ['movie:1'] });
    await emitTracks(ENGLISH, FRENCH);
    const commentary = track('audio', '3', null);
    page.parts.tracks.chooseAudio(commentary);
    expect(await takeCalls('track')).toEqual(['track audio 3']);
    // The list has grown, but the viewer has already chosen, so nothing may be selected.
    expect(await emitTracks(ENGLISH, FRENCH, commentary, track('subtitle', '1', 'eng'))).toEqual([]);
    await emitTracks();
    // After the empty list the tracks are selected afresh. The commentary is missing from this
    // file, so the usual audio track plays.
    expect(await emitTracks(ENGLISH, FRENCH)).toEqual(['track audio 1', 'track subtitle no']);
  });

  it('is heard as before when the player had to be started again', async () => {
    const { page, emitTracks, takeCalls, players } = await viewer().open({ trackChoiceKeys: ['movie:1'] });
    await emitTracks(ENGLISH, FRENCH);
    page.parts.tracks.chooseAudio(FRENCH);
    players.tell({ kind: 'crashed' });
    await takeCalls('track');
    // The player that was started again has no selection, so French must be asked for once more.
    expect(await emitTracks(ENGLISH, FRENCH)).toEqual(['track audio 2', 'track subtitle no']);
  });

  it('keeps subtitles off for whoever turned them off, and nothing of the track before', async () => {
    const { open, choices } = viewer();
    const subtitle = track('subtitle', '1', 'eng', 'Full');
    const { page, emitTracks } = await open({ trackChoiceKeys: ['movie:1'] });
    // With English preferred, the subtitles come on by themselves, which makes a later "off"
    // visible as a choice.
    Object.assign(page.services.playbackPreferences, { preferredSubtitleLang: 'en' });
    expect(await emitTracks(ENGLISH, subtitle)).toEqual(['track audio 1', 'track subtitle 1']);
    // The title "Stereo" must not stay behind when French, which has none, is chosen next.
    page.parts.tracks.chooseAudio({ ...ENGLISH, title: 'Stereo' });
    page.parts.tracks.chooseAudio(FRENCH);
    // Choosing audio does not count as a subtitle choice.
    await emitTracks();
    expect(await emitTracks(ENGLISH, subtitle)).toContain('track subtitle 1');
    page.parts.tracks.chooseSubtitle(subtitle);
    page.parts.tracks.chooseSubtitle(null);
    await emitTracks();
    // Turned off by the viewer, the subtitles stay off in spite of the preference.
    expect(await emitTracks(ENGLISH, subtitle)).toContain('track subtitle no');
    // Neither "Stereo" nor "Full" may be left over from the tracks chosen before. `toEqual` would
    // accept a title that is present but undefined.
    expect(choices.get('movie:1')).toEqual({ audioLang: 'fre', subLang: 'off', subEnabled: false });
  });

  it('is heard as it was chosen under the number that the film had, until it has a choice of its own', async () => {
    const { open, choices } = viewer();
    // Only the second of the two keys below has a choice, so it is the one that applies at first.
    choices.set('movie:1', { audioLang: 'fre', subEnabled: false });
    const { page, emitTracks } = await open({ trackChoiceKeys: ['movie:77', 'movie:1'] });
    expect(await emitTracks(ENGLISH, FRENCH)).toContain('track audio 2');
    page.parts.tracks.chooseAudio(ENGLISH);
    // The new choice goes under the first key and leaves the entry of the former number as it was.
    expect([...choices].map(([key, { audioLang }]) => [key, audioLang])).toEqual([
      ['movie:1', 'fre'],
      ['movie:77', 'eng'],
    ]);
    await emitTracks();
    expect(await emitTracks(ENGLISH, FRENCH)).toContain('track audio 1');
  });

  it('has its own delays, within half a minute and in each version, until its viewer signs out', async () => {
    const { open, stored, preferences } = viewer();
    const film = { filmId: 1, playlistId: 'home', trackChoiceKeys: ['movie:77', 'movie:1'] };
    // An earlier version of the application kept it under the number.
    stored.set('playerAudioDelayMs.home.movie:1', 200);
    const { page, takeCalls } = await open(film);
    // Nothing is stored under `movie:77`, so the 200 ms of `movie:1` are used.
    expect(await takeCalls('audio-delay')).toEqual(['audio-delay=0.200']);
    // 200 + 300 - 100 makes the 400 ms expected below, stored under the first key while the older
    // entry keeps its 200.
    for (const byMs of [300, -100]) page.parts.delays.shift('audio', byMs);
    // 61 steps of -500 would come to -30,500 ms, so the last one meets the limit of -30,000.
    for (let step = 0; step < 61; step++) page.parts.delays.shift('subtitle', -500);
    expect((await takeCalls('')).slice(-1)).toEqual(['sub-delay=-30.000']);
    expect(Object.fromEntries(stored)).toEqual({
      'playerAudioDelayMs.home.movie:1': 200,
      'playerAudioDelayMs.home.movie:77': 400,
      'playerSubtitleDelayMs.home.movie:77': -30_000,
    });
    // The delay depends on the playlist and the track keys, not on `filmId`. Another key or
    // playlist begins at zero, while another film id with the same keys finds the 400 ms.
    for (const [launch, expected] of [
      [{ ...film, filmId: 2, trackChoiceKeys: ['movie:78'] }, '0.000'],
      [{ ...film, playlistId: 'holiday' }, '0.000'],
      [{ ...film, filmId: 3 }, '0.400'],
    ] as const)
      expect(await (await open(launch)).takeCalls('audio-delay')).toEqual([`audio-delay=${expected}`]);
    const again = await open(film);
    expect(await again.takeCalls('audio-delay')).toEqual(['audio-delay=0.400']);
    again.page.parts.delays.reset();
    // The reset must also remove the entry of `movie:1`, or its 200 ms would return at the next
    // opening.
    expect(stored.size).toBe(0);
    again.page.parts.delays.shift('audio', 500);
    await eraseTrackDelays(preferences);
    expect(stored.size).toBe(0);
  });
});

describe('a channel', () => {
  const liveChannel = { streamId: 1, name: 'Arena One', versions: [] } as unknown as LiveChannel;

  it('keeps its languages for each viewer, and its own sound where it lacks them', async () => {
    const { open, scope } = viewer();
    const channel = { kind: 'channel', liveChannel, liveStreamId: 1 } as const;
    const first = await open(channel);
    // No audio call is made, so the channel keeps the sound it came with.
    expect(await first.emitTracks(ENGLISH, FRENCH)).toEqual(['track subtitle no']);
    first.page.parts.tracks.chooseAudio(FRENCH);
    const isNamed = (call: string) => /^(?:alang|open)/.test(call);
    // The choice opens the stream again. The codes of French have to be set before that, because
    // libmpv picks the track by them while opening.
    expect((await first.takeCalls('')).filter(isNamed)).toEqual([
      'alang=fr,fre,fra',
      'open http://tv.example/1',
    ]);

    const again = await open(channel);
    expect(await again.takeCalls('alang')).toEqual(['alang=fr,fre,fra']);
    expect(await again.emitTracks(ENGLISH, FRENCH)).toEqual(['track audio 2', 'track subtitle no']);
    await again.emitTracks();
    // The channel lacks French this time, so no audio is selected and its own sound stays.
    expect(await again.emitTracks(ENGLISH)).toEqual(['track subtitle no']);

    // These tracks have neither a language nor a title, and still the second one must be found
    // again after the empty list.
    const nameless = ['1', '2'].map((id) => track('audio', id, null));
    await again.emitTracks();
    await again.emitTracks(...nameless);
    again.page.parts.tracks.chooseAudio(nameless[1]!);
    await again.emitTracks();
    expect(await again.emitTracks(...nameless)).toEqual(['track audio 2', 'track subtitle no']);

    // Its language does not tell this one from the other French one, also when the player is started again.
    const commentary = track('audio', '3', 'fra', 'Commentary');
    await again.emitTracks();
    await again.emitTracks(ENGLISH, FRENCH, commentary);
    again.page.parts.tracks.chooseAudio(commentary);
    const opening = 'open http://tv.example/1 with sound 3';
    expect(await again.takeCalls('open')).toEqual([opening]);
    again.players.tell({ kind: 'crashed' });
    expect(await again.takeCalls('open')).toEqual([opening]);
    // Both subtitles are French and differ only in their titles, so the expected `track subtitle
    // 2` needs more than the language.
    const signed = ['', 'SDH'].map((title, at) => track('subtitle', `${at + 1}`, 'fra', title));
    again.page.parts.tracks.chooseSubtitle(signed[1]!, signed);
    const restarted = await open(channel);
    expect(await restarted.takeCalls('open')).toEqual([opening]);
    const all = [ENGLISH, FRENCH, commentary, ...signed];
    expect(await restarted.emitTracks(...all)).toEqual(['track audio 3', 'track subtitle 2']);
    // What is chosen during a replay counts for the channel, too.
    restarted.page.parts.tracks.chooseAudio(FRENCH, all.slice(0, 2));
    // Empties the record, so that the calls of this choice do not reach the checks below.
    await restarted.takeCalls('');
    restarted.page.show({ replay: {} as never });
    restarted.page.parts.tracks.chooseAudio(ENGLISH, all.slice(0, 2));
    await restarted.emitTracks();
    expect(await restarted.emitTracks(ENGLISH, FRENCH)).toContain('track audio 1');

    // The storage stays the same and only the id changes, so nothing of the first viewer's
    // languages may show up.
    scope.id = 'ben';
    const other = await open(channel);
    expect(await other.takeCalls('alang')).toEqual([]);
    expect(await other.emitTracks(ENGLISH, FRENCH)).toEqual(['track subtitle no']);
  });
});

// `usualAudioLanguages` gives French, English and French again for this preference, but `alang` is
// expected to name each code once. Without a television the preferences have no effect, and the
// subtitles are off. Neither case selects an audio track.
it.each([
  [true, ['alang=fr,fre,fra,en,eng', 'track subtitle 1']],
  [false, ['track subtitle no']],
])(
  'has libmpv take the preferred sound of a channel, only on a television (%s)',
  async (isTvDevice, expected) => {
    const { players } = await openTestPage({
      launch: { kind: 'channel' },
      device: { isTvDevice },
      services: { playbackPreferences: { preferredAudioLang: 'fr', preferredSubtitleLang: 'fr' } as never },
    });
    players.tell({ kind: 'tracks', tracks: [ENGLISH, FRENCH, track('subtitle', '1', 'fra')] });
    // Lets promise callbacks that are already waiting run before the record is read.
    await Promise.resolve();
    expect(players.asked.filter((call) => /^(?:track|alang)/.test(call))).toEqual(expected);
  },
);
