/*
 * Simulates a device whose live streams fail, stall or play as a test prescribes, with LiveTuner,
 * LiveQuality, QualityCeiling and FailedStreams running as real code around scripted players. A
 * stream's number travels inside its address: resolveLiveStreamUrl puts it there, and both the
 * player's open and the http look read it back to find the stream's kind. watch tunes a channel,
 * catches the launch that the tuner hands over and opens a test page with it. The quality services
 * belong to the device, so what one watch leaves in them is there for the next.
 */
import { vi } from 'vitest';
import { Failure, type PlayerEvent, type Track } from '#platform/contract.ts';
import type { Preferences } from '#platform/platform.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { LiveTuner, type LiveTunerServices } from '../live/live_tuner.ts';
import { FailedStreams } from '../live/quality/failed_streams.ts';
import { LiveQuality } from '../live/quality/live_quality.ts';
import { QualityCeiling } from '../live/quality/quality_ceiling.ts';
import type { ChannelLaunch } from '../page/player_launch.ts';
import type { PlayerServices } from '../player_services.ts';
import { openTestPage, ScriptedPlayers, testLocator } from './test_page.ts';

/** How a stream behaves. 'heavy' stops again and again, because the line cannot carry it. */
export type StreamKind = 'silent' | '404' | 'no link' | 'slow' | 'heavy' | 'good';
export const STREAM_KINDS: readonly StreamKind[] = ['silent', '404', 'no link', 'slow', 'heavy', 'good'];

/**
 * Assigned by position, so a channel describes at most three kinds with a quality. channelOf(10,
 * ['404', 'good']) makes stream 10 FHD and stream 11 HD.
 */
const QUALITIES = ['FHD', 'HD', 'SD'];
/**
 * Seconds from opening to the first picture. The kinds without an entry have returned from play
 * with a failure before this is read.
 */
const FIRST_PICTURE_S = { slow: 8, heavy: 1, good: 0.5 };
/**
 * A heavy stream repeats a cycle of 6 + 4 = 10 ticks, one tick a second.
 */
const HEAVY_PLAYS_S = 6;
const HEAVY_WAITS_S = 4;
const OTHER_FORMAT = '.ts';
/**
 * parseInt stops at the first character that is no digit, so ".../live/12" and ".../live/12.ts"
 * both give 12.
 */
const streamIn = (address: string) => Number.parseInt(address.split('/').at(-1)!, 10);
const TRACK = { id: '1', kind: 'audio' } as Track;

/** The settings of one device, in memory. */
function memoryPreferences() {
  // One map behind both getters: a value comes back with the type it was set with, and undefined
  // stands for a key that was not set.
  const values = new Map<string, unknown>();
  return {
    getText: (key: string) => values.get(key),
    getInteger: (key: string) => values.get(key),
    set: async (key: string, value: unknown) => void values.set(key, value),
    remove: async (key: string) => void values.delete(key),
  } as unknown as Preferences;
}

/** A channel whose streams behave as told. */
export const channelOf = (streamId: number, kinds: readonly StreamKind[]) =>
  ({
    streamId,
    name: kinds.join(', '),
    displayName: null,
    logo: null,
    categoryId: null,
    otherStreamIds: [],
    versions: kinds.map((_, at) => ({
      streamId: streamId + at,
      quality: QUALITIES[at],
      label: QUALITIES[at],
      isBackup: false,
      qualityKnown: true,
    })),
  }) as unknown as LiveChannel;

/** A device whose player plays streams of these kinds, on a fake clock. */
export function deviceWith(kindOf: (streamId: number) => StreamKind, isTvDevice: boolean) {
  const preferences = memoryPreferences();
  const qualityCeiling = new QualityCeiling(preferences);
  // The same id as the active playlist in the shared services below.
  const failedStreams = new FailedStreams(() => 'home');
  // Takes the very ceiling and failed streams that the tuner and the page receive, so that all of
  // them judge by the same state.
  const liveQuality = new LiveQuality({
    preferences,
    network: { measure: async () => 100 },
    ceiling: qualityCeiling,
    failedStreams,
    scopeId: () => 'viewer',
  });
  // Stream numbers in the order of opening. A retry in the other format is left out, so an entry
  // means a stream was tried in its plain format.
  const opens: number[] = [];
  /** While the provider is away. */
  const provider = { isAway: false };
  const players = new ScriptedPlayers();
  // Counts openings, stops and closings across all players of the device. Whatever was scheduled
  // under an older number is silenced.
  let opening = 0;

  function createPlayer(...given: Parameters<ScriptedPlayers['createPlayer']>) {
    const player = players.createPlayer(...given);
    return {
      ...player,
      // Replaces the recording versions of open, stop and close, so these three do not appear in
      // the players' list of calls.
      open: async ({ address }: { address: string }) =>
        play(streamIn(address), address.endsWith(OTHER_FORMAT)),
      // Raising the number is enough to stop a stream: its pending timers find that they are
      // outdated.
      stop: async () => void opening++,
      close: async () => void opening++,
    };
  }

  // Runs one opening. The first events go out at once, the rest follow by timers that must still
  // belong to this opening when they fire.
  function play(streamId: number, isOtherFormat: boolean) {
    const own = ++opening;
    const kind = kindOf(streamId);
    if (!isOtherFormat) opens.push(streamId);
    // Without the comparison, a late error of an abandoned stream would reach the page as if the
    // current one had failed.
    const tell = (...events: PlayerEvent[]) => own === opening && players.tell(...events);
    const after = (seconds: number, ...events: PlayerEvent[]) =>
      setTimeout(() => tell(...events), seconds * 1000);
    const fail = (seconds: number, status?: number) =>
      after(
        seconds,
        { kind: 'buffering', value: false },
        { kind: 'playing', value: false },
        { kind: 'error', message: 'failed to open', status },
      );
    // Clears what the previous stream left on the page: no size, no tracks, position 0, waiting
    // for data.
    tell(
      { kind: 'size', width: 0, height: 0 },
      { kind: 'completed', value: false },
      { kind: 'buffering', value: true },
      { kind: 'position', seconds: 0 },
      { kind: 'tracks', tracks: [] },
    );
    // Comes before the kinds, because even a good stream fails while the provider is away. No
    // status is given, unlike with a 404.
    if (provider.isAway) return fail(0.1);
    if (kind === '404' || kind === 'no link') return fail(0.7, 404);
    // Ten seconds without an event, then an error without a status.
    if (kind === 'silent') return fail(10);
    const start = FIRST_PICTURE_S[kind];
    after(
      start,
      { kind: 'tracks', tracks: [TRACK] },
      { kind: 'size', width: 1280, height: 720 },
      { kind: 'buffering', value: false },
      { kind: 'playing', value: true },
    );
    let position = 0;
    let tick = 0;
    // With 'heavy', ticks 2 to 5 report positions 1 to 4, tick 6 starts buffering, ticks 7 to 9
    // are quiet, and tick 10 ends buffering and reports position 5.
    const timer = setInterval(() => {
      // The interval has to end itself, since nothing outside holds its handle.
      if (own !== opening) return clearInterval(timer);
      tick++;
      // No positions before the picture: 'slow' starts at 8, so tick 9 reports position 1, while
      // 'good' starts at 0.5 and reports it at tick 1.
      if (tick <= start) return;
      // A stream that was already playing ends as completed, not with an error.
      if (provider.isAway) {
        clearInterval(timer);
        return tell({ kind: 'completed', value: true });
      }
      const second = tick % (HEAVY_PLAYS_S + HEAVY_WAITS_S);
      if (kind === 'heavy' && second === HEAVY_PLAYS_S) tell({ kind: 'buffering', value: true });
      if (kind === 'heavy' && second === 0) tell({ kind: 'buffering', value: false });
      if (kind !== 'heavy' || second < HEAVY_PLAYS_S) tell({ kind: 'position', seconds: ++position });
    }, 1000);
  }

  const streamAddresses = {
    async resolveLiveStreamUrl(streamId: number) {
      return kindOf(streamId) === 'no link' ? null : `http://tv.example/live/${streamId}`;
    },
    otherLiveFormats(address: string) {
      // Yields the one format that was not given: "…/7" leads to "…/7.ts", and "…/7.ts" back to
      // "…/7".
      const stream = address.replace(OTHER_FORMAT, '');
      return [stream, stream + OTHER_FORMAT]
        .filter((other) => other !== address)
        .map((other) => ({ address: other, keep() {} }));
    },
  };
  // Goes to both the tuner and the page, so a failure noted by one is seen by the other.
  const shared = {
    device: { isTvDevice, performanceTier: 'mid', deviceType: isTvDevice ? 'TV' : 'MOBILE' },
    liveQuality,
    failedStreams,
    qualityCeiling,
    streamAddresses,
    toasts: { show: vi.fn() },
    texts: { t: (key: string) => key, language: 'en' },
    liveTv: {
      recordRecentChannel() {},
      visibleChannels: () => [],
      channels: [],
      channelsForSelectedCategory: () => [],
    },
    providerHealth: { blocked: false, streamPlays() {} },
    featureUsage: { markFeatureUsed() {} },
    playlists: { activePlaylist: { id: 'home' }, accountOf: () => undefined },
  };
  const platform = {
    createPlayer,
    // Answers a look at a stream that has failed.
    http: {
      async request({ address }: { address: string }) {
        const kind = kindOf(streamIn(address));
        // Agrees with the player: no answer when the provider is away or the stream is silent. Of
        // the rest, '404' alone gets that status here.
        if (provider.isAway || kind === 'silent') throw new Failure('timeout');
        return { status: kind === '404' ? 404 : 200, headers: [] };
      },
    },
  };

  /** Opens the channel as a tap does. Null when the tap says that it cannot be loaded. */
  async function watch(channel: LiveChannel) {
    // Stays undefined when the tuner gives up without launching, which is how watch comes to
    // return null.
    let launch: ChannelLaunch | undefined;
    const tuner = new LiveTuner({
      ...shared,
      streamLocator: testLocator(shared),
      nativePlayer: {
        beginOpening: () => ({ isWanted: true, signal: new AbortController().signal }),
        launchLive(given: ChannelLaunch) {
          launch = given;
          // Does not settle, so tune must return without waiting for the launch to end; otherwise
          // watch would hang.
          return new Promise(() => {});
        },
      },
    } as unknown as LiveTunerServices);
    await tuner.tune(channel);
    if (!launch) return null;
    // This platform's createPlayer takes the place of the test page's own, which would merely
    // record an open.
    const services = { ...shared, platform } as unknown as Partial<PlayerServices>;
    return (await openTestPage({ launch, players, services, device: shared.device as never })).page;
  }
  return { watch, opens, provider, qualityCeiling, failedStreams };
}
