/*
 * Checks how a live channel's stream is chosen and when its quality changes. The first group runs
 * `LiveQuality`, `FailedStreams` and `QualityCeiling` together over one in-memory store, the
 * second measures the network through a fabricated platform, and the third feeds timed samples to
 * `AutoQualityRules`. Time is faked throughout, so minutes and hours pass without waiting.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { HOUR_MS } from '#core/days.ts';
import type { NetworkLink } from '#platform/contract.ts';
import type { Preferences } from '#platform/platform.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { NetworkCost, rateOf } from '../../stream/network_cost.ts';
import { type AutoQualityMoment, AutoQualityRules, nextLighterVersion } from './auto_quality_rules.ts';
import { FailedStreams } from './failed_streams.ts';
import { LiveQuality } from './live_quality.ts';
import { QualityCeiling } from './quality_ceiling.ts';

// The expiry of failed streams and of the ceiling is tested by advancing this clock.
beforeEach(() => {
  vi.useFakeTimers();
});

/**
 * `set` writes to the map before its promise settles. `LiveQuality` does not await its writes, so
 * a test may read a choice straight after storing it.
 */
function createPreferences() {
  const values = new Map<string, unknown>();
  return {
    getText: (key: string) => values.get(key),
    getInteger: (key: string) => values.get(key),
    set: async (key: string, value: unknown) => void values.set(key, value),
    remove: async (key: string) => void values.delete(key),
  } as unknown as Preferences;
}

/** One stream for each quality, in this order; those in brackets are backups. */
const channelOf = (...qualities: string[]) =>
  ({
    streamId: 100,
    name: 'News',
    displayName: null,
    otherStreamIds: [],
    versions: qualities.map((name, at) => {
      // "(FHD)" becomes "FHD", and the difference between the two marks it as a backup.
      const quality = name.replace(/[()]/g, '');
      const isBackup = name !== quality;
      // Ids count up from 101 by position, backups included; 100 stays the channel's own stream.
      return { streamId: 101 + at, quality, label: quality, rank: 0, isBackup, qualityKnown: true };
    }),
  }) as unknown as LiveChannel;

describe('the quality of a channel', () => {
  // The default score of 99 leaves every quality within reach, so only the ceiling, failures or
  // the viewer's choice decide. The viewer is an object because `scopeId` reads it on each access,
  // which lets a test switch profiles midway.
  function createQuality({ score = 99 } = {}) {
    const preferences = createPreferences();
    const ceiling = new QualityCeiling(preferences);
    const viewer = { id: 'ada' as string | null };
    const failedStreams = new FailedStreams(() => 'home');
    const quality = new LiveQuality({
      preferences,
      ceiling,
      failedStreams,
      scopeId: () => viewer.id,
      network: { measure: async () => score },
    });
    return { quality, ceiling, viewer, failedStreams };
  }
  // The ids are 101 for 4K, 102 for FHD, 103 for the FHD backup, 104 for HD and 105 for SD.
  const channel = channelOf('4K', 'FHD', '(FHD)', 'HD', 'SD');

  // The columns are the channel, the network score, the ceiling's tier and the expected stream id.
  // With 4K and FHD at score 1 nothing fits, so the last regular version, 102, plays. With backups
  // alone there is no regular version, and the channel's own id 100 is used.
  it.each([
    ['the best one', channel, 99, null, 101],
    ['what a mobile network carries', channel, 2, null, 104],
    ['what got through lately', channel, 99, 2, 104],
    ['the last one when none is light enough', channelOf('4K', 'FHD'), 1, null, 102],
    ['its own stream when there are only backups', channelOf('(HD)', '(SD)'), 99, null, 100],
    ['its own stream when there is no choice', channelOf('HD'), 1, 1, 100],
  ])('is %s', async (_case, asked, score, tier, streamId) => {
    const { quality, ceiling } = createQuality({ score });
    if (tier) ceiling.lowerTo(tier);
    expect(await quality.pickLiveVersion(asked)).toBe(streamId);
  });

  it('is none that has failed in the last ten minutes, as long as there is another', async () => {
    const { quality, failedStreams, ceiling } = createQuality();
    // Stream 101 is both the version and the channel's own stream; `inOrder` lists it once,
    // followed by 200.
    const both = { ...channelOf('HD'), streamId: 101, otherStreamIds: [200] };
    failedStreams.note(101);
    expect(await quality.pickLiveVersion(both)).toBe(200);
    vi.advanceTimersByTime(5 * 60_000);
    failedStreams.note(200);
    // Both have now failed within ten minutes, so the original pick is kept instead of leaving the
    // channel without a stream.
    expect(await quality.pickLiveVersion(both)).toBe(101);
    vi.advanceTimersByTime(5 * 60_000);
    // The failure of 101 is exactly ten minutes old, which no longer counts, while that of 200 is
    // five minutes old.
    expect(await quality.pickLiveVersion(both)).toBe(101);
    // Nor one that is heavier than what gets through.
    ceiling.lowerTo(2);
    // The search goes on from the failed 104 and wraps around at the end: 105, 100, 101 and so on.
    // The lighter 105 therefore comes before the heavier versions.
    failedStreams.note(104);
    expect(await quality.pickLiveVersion(channel)).toBe(105);
  });

  it('is also the one that was picked while a stream of the channel was listed apart', async () => {
    const { quality } = createQuality();
    // The choice is stored under the key of this separate channel, and the joined one has to find
    // it through `favouriteKeys`.
    quality.rememberLiveVersion({ ...channel, name: 'Arena ᴴᴰ' }, 'HD');
    const joined = { ...channel, name: 'Arena', formerNames: ['\0', '\0 ᴴᴰ'] };
    expect(await quality.pickLiveVersion(joined)).toBe(104);
    quality.rememberLiveVersion(joined, 'SD');
    expect(await quality.pickLiveVersion(joined)).toBe(105);
  });

  it('is the one that the viewer picked, for him alone, until he leaves it to us', async () => {
    const { quality, viewer } = createQuality();
    // Picking by hand in automatic mode also switches the mode to manual; otherwise the stored
    // choice would be ignored.
    quality.rememberLiveVersion(channel, 'HD');
    expect(await quality.pickLiveVersion(channel)).toBe(104);
    expect(quality.isLiveAutoQualityActive(channel)).toBe(false);
    // The same channel of another playlist may not have it.
    expect(await quality.pickLiveVersion(channelOf('4K', 'SD'))).toBe(101);
    // The stored keys end in the profile id, so the second viewer has neither the mode nor the
    // choice of the first.
    viewer.id = 'bob';
    expect(await quality.pickLiveVersion(channel)).toBe(101);
    viewer.id = null;
    // With nobody signed in nothing is stored, and the mode reads as its default.
    quality.rememberLiveVersion(channel, 'SD');
    expect(quality.loadLiveQualityMode()).toBe('auto');
    viewer.id = 'ada';
    // The mode stays manual. The stored "auto" matches no version's quality, so the automatic
    // choice takes over for this channel.
    quality.resetLiveVersion(channel);
    expect(await quality.pickLiveVersion(channel)).toBe(101);
    expect(quality.isLiveAutoQualityActive(channel)).toBe(true);
  });

  it('is asked for once', () => {
    const { quality } = createQuality();
    quality.saveLiveQualityMode('ask');
    expect(quality.asksFor(channelOf('HD'))).toBe(false);
    expect(quality.asksFor(channel)).toBe(true);
    // Storing "auto" counts as an answer. Deleting the choice instead would make the question come
    // back.
    quality.resetLiveVersion(channel);
    expect(quality.asksFor(channel)).toBe(false);
  });

  it('has a ceiling that ends after six hours and goes up step by step', () => {
    const ceiling = new QualityCeiling(createPreferences());
    ceiling.lowerTo(2);
    // A higher tier must not lift a ceiling that is already lower.
    ceiling.lowerTo(3);
    expect(ceiling.tier).toBe(2);
    ceiling.raise();
    expect(ceiling.tier).toBe(3);
    ceiling.raise();
    expect(ceiling.tier).toBe(null);
    ceiling.lowerTo(1);
    // The ceiling is gone at exactly six hours, not just after.
    vi.advanceTimersByTime(6 * HOUR_MS);
    expect(ceiling.tier).toBe(null);
  });

  // Each case is a sequence of silent-stream judgements, then the expected ceiling. Where one is
  // set, it lies one below the lowest silent tier: silent tiers 2 and 3 give 1, and 4 and 4 give
  // 3. It takes two different channels in succession; a null silent tier between them breaks the
  // run.
  it.each<[string, (readonly [channelId: number, tier: number, silentTier: number | null])[], number | null]>(
    [
      ['one channel', [[1, 2, 3]], null],
      [
        'the same one twice',
        [
          [1, 2, 3],
          [1, 2, 3],
        ],
        null,
      ],
      [
        'two channels, but not in a row',
        [
          [1, 2, 3],
          [2, 2, null],
          [3, 2, 3],
        ],
        null,
      ],
      [
        'two channels in a row',
        [
          [1, 1, 3],
          [2, 1, 3],
        ],
        2,
      ],
      [
        'two that play in HD, so that full HD would have begun to arrive',
        [
          [1, 2, 3],
          [2, 2, 3],
        ],
        null,
      ],
      [
        'two on a line that carries nothing heavy',
        [
          [1, 1, 2],
          [2, 1, 3],
        ],
        1,
      ],
      [
        'two after another one in full HD',
        [
          [9, 3, null],
          [1, 2, 3],
          [2, 1, 2],
        ],
        null,
      ],
      [
        'two of which one plays in full HD itself',
        [
          [1, 2, 4],
          [2, 3, 4],
        ],
        3,
      ],
    ],
  )('takes streams that send nothing for dead ones on %s', (_case, channels, tier) => {
    const ceiling = new QualityCeiling(createPreferences());
    // All calls go to one ceiling, in order, because the verdict depends on the channels judged
    // before.
    for (const given of channels) ceiling.judgeSilence(...given);
    expect(ceiling.tier).toBe(tier);
  });
});

describe('the network', () => {
  // The default look-up and the request answer at once, so a case differs from the others just by
  // its links or its look-up.
  const measure = async (links: NetworkLink[], lookUp: () => Promise<string[]> = async () => ['::1']) => {
    const request = async () => ({ status: 204, headers: [], address: '', body: new Blob([]).stream() });
    const platform = { http: { lookUp, request }, device: { networkLinks: async () => links } } as never;
    const places = { referenceHosts: ['tv.example'], probeUrl: 'http://tv.example/204' };
    const cost = new NetworkCost(platform, places);
    // Not awaited until the clock has moved on: a look-up that never answers can end only by a
    // timeout, and that needs the fake time to advance.
    const score = cost.measure();
    await vi.advanceTimersByTimeAsync(3000);
    return score;
  };
  it.each([
    ['a cable', ['ethernet'], 99],
    ['Wi-Fi beside a modem', ['mobile', 'wifi'], 99],
    ['nothing but embedded services', ['other'], 99],
    ['a fast mobile network', ['mobile'], 5],
  ] as const)('carries enough with %s', async (_case, links, score) => {
    expect(await measure([...links])).toBe(score);
  });

  // Wi-Fi scores 99 when the look-up succeeds. A rejected look-up and one that stays silent must
  // both bring it down to 1.
  it.each([
    ['finds nobody', () => Promise.reject(new Error('dns'))],
    ['gets no answer', () => new Promise<string[]>(() => {})],
  ])('counts as missing when a look-up %s', async (_case, lookUp) => {
    expect(await measure(['wifi'], lookUp)).toBe(1);
  });

  // The second row is plain division: 1,000,000 bytes are 8 Mbit, in one second. The others carry
  // too little data for that and are expected to be rated by their time: 9000 bytes in 5 ms would
  // divide to 14.4, yet count as 100.
  it.each([
    [5, 9000, 100],
    [1000, 1_000_000, 8],
    [120, 0, 10],
    [499, 0, 5],
    [900, 100, 2],
  ])('that needs %s ms for %s bytes has %s Mbit/s', (milliseconds, bytes, rate) => {
    expect(rateOf(milliseconds, bytes)).toBe(rate);
  });
});

describe('the automatic quality', () => {
  /** Samples every half second for the given time, and returns the actions that the rules asked for. */
  function watch(rules: AutoQualityRules, moment: Partial<AutoQualityMoment> = {}) {
    // Both values outlive a single call, so successive calls continue one timeline. It starts at
    // 0, the opening time that the tests pass to the rules.
    let now = 0;
    let stalledMs = 0;
    return (seconds: number, change: Partial<AutoQualityMoment> & { stalls?: boolean } = {}) => {
      const { stalls = false, ...other } = change;
      const actions: string[] = [];
      for (const end = now + seconds * 1000; now < end; ) {
        now += 500;
        // One sample without a stall sets the wait back to 0, which ends it for the rules as well.
        stalledMs = stalls ? stalledMs + 500 : 0;
        // Later spreads win: the options of the call override those of `watch`, which override the
        // defaults.
        const { kind } = rules.judge({
          now,
          stalledMs,
          hasPicture: true,
          isAutomatic: true,
          hasLighter: true,
          ...moment,
          ...other,
        });
        if (kind !== 'none') actions.push(kind);
      }
      return actions;
    };
  }

  it('steps down once when no picture comes, but not right after a step down', () => {
    // The last sample falls on 6500 ms, and the limit has to be exceeded. In the next line the
    // step comes at 7 s and is not repeated in the remaining 23.
    expect(watch(new AutoQualityRules(0))(6.5, { hasPicture: false })).toEqual([]);
    expect(watch(new AutoQualityRules(0))(30, { hasPicture: false })).toEqual(['stepDown']);
    // An opening after a step down has the long grace, so a missing picture asks for nothing. The
    // first picture then sets the ceiling to the tier given here.
    const sample = watch(new AutoQualityRules(0, { tier: 2 }));
    expect(sample(30, { hasPicture: false })).toEqual([]);
    expect(sample(1)).toEqual(['lowerCeiling']);
  });

  it('steps down after one long wait, or two short ones within 90 s', () => {
    const sample = watch(new AutoQualityRules(0));
    expect(sample(10)).toEqual([]);
    expect(sample(3, { stalls: true })).toEqual([]);
    expect(sample(100)).toEqual([]);
    // The first wait was counted at 12 s and this one at 115 s. They are 103 s apart, so the first
    // has dropped out of the 90 s window.
    expect(sample(3, { stalls: true })).toEqual([]);
    expect(sample(60)).toEqual([]);
    // Counted at 178 s, 63 s after the previous one, so two waits now fall within the window.
    expect(sample(3, { stalls: true })).toEqual(['stepDown']);
    const long = watch(new AutoQualityRules(0));
    long(10);
    // The wait began at 10 s, and the step comes at 15.5 s, the first sample past five seconds.
    expect(long(8, { stalls: true })).toEqual(['stepDown']);
  });

  it('only tells of a lighter quality when the viewer picked this one, and once', () => {
    const sample = watch(new AutoQualityRules(0), { isAutomatic: false });
    sample(10);
    // Without a lighter version the hint is not used up, so a later wait can still give it.
    expect(sample(8, { stalls: true, hasLighter: false })).toEqual([]);
    sample(5);
    // The calm seconds before ended the first wait. This one passes the five-second mark and goes
    // on for long after, but the hint comes once.
    expect(sample(20, { stalls: true })).toEqual(['hintLighter']);
  });

  it('dares more after 20 calm minutes', () => {
    // 3000 s hold two full spans of 20 minutes, yet the ceiling is raised just once per opening.
    expect(watch(new AutoQualityRules(0))(3000)).toEqual(['raiseCeiling']);
  });

  it.each([
    ['FHD', 'HD'],
    ['HD', 'SD'],
    ['SD', undefined],
  ])('finds below %s %s', (quality, lighter) => {
    // The order is mixed on purpose of the check: the next lighter version has to be found by
    // tier, not by position.
    const { versions } = channelOf('4K', 'SD', 'FHD', '(HD)', 'HD');
    // The HD backup stands before the regular HD. Starting from the backup would find nothing,
    // since `nextLighterVersion` looks among regular versions.
    const current = versions.find((version) => version.quality === quality && !version.isBackup)!;
    expect(nextLighterVersion(versions, current.streamId)?.quality).toBe(lighter);
  });
});
