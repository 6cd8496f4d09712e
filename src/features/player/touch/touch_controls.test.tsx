import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { openTestPage, type TestPageOptions } from '../testing/test_page.ts';
import { TouchControls } from './touch_controls.ts';
import { TouchGestures } from './touch_gestures.ts';

beforeEach(() => {
  // `performance` has to be faked along with the timers. The gestures are given its time for each
  // press and release, and `TapSequence` measures the gaps between jumps with it.
  vi.useFakeTimers({ toFake: ['setTimeout', 'setInterval', 'clearTimeout', 'clearInterval', 'performance'] });
});
/**
 * The async form also lets promises settle, so `wait(0)` is enough before a test reads what the
 * player was asked.
 */
const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

const SIZE = { width: 400, height: 800 };
const CENTRE = [200, 400] as const;
const RIGHT_EDGE = [380, 400] as const;
type Place = readonly [x: number, y: number];

/**
 * The controls come back attached, and so visible with their hide timer running. Tests of gestures
 * that need a bare screen call `hideControls` first.
 */
async function watch(launch: TestPageOptions['launch'] = {}) {
  const liveQuality = { isLiveAutoQualityActive: () => false };
  const liveTv = { recordRecentChannel: () => {} };
  const services = { liveQuality, liveTv } as unknown as TestPageOptions['services'] & object;
  const { page, players } = await openTestPage({ launch, services });
  // The zoom needs the size of the screen, and it must agree with the size that the gestures get
  // from `situation`.
  page.parts.zoom.setSize(SIZE.width, SIZE.height);
  const controls = new TouchControls(page);
  const detach = controls.attach();
  const gestures = new TouchGestures(() => controls.situation(SIZE), controls);
  // Finger 1 counts as the first one unless a test says otherwise. Passing true for another id
  // plays a new first finger while the old one was never lifted.
  const down = ([x, y]: Place, id = 1, isFirst = id === 1) =>
    gestures.down(id, { x, y }, performance.now(), isFirst);
  const move = ([x, y]: Place, id = 1) => gestures.move(id, { x, y });
  const up = ([x, y]: Place, id = 1) => gestures.up(id, { x, y }, performance.now());
  const tap = async (place: Place, heldMs = 50) => {
    down(place);
    await wait(heldMs);
    up(place);
  };
  // Ten even steps without any time passing. From x 100 to 300, each move covers 20 px.
  const swipe = (from: Place, to: Place) => {
    down(from);
    for (let step = 1; step <= 10; step++)
      move([from[0] + ((to[0] - from[0]) * step) / 10, from[1] + ((to[1] - from[1]) * step) / 10]);
    up(to);
  };
  // Matches by prefix, so 'speed' finds both "speed=2" and "speed=1", in the order they were
  // asked.
  const asked = (what: string) => players.asked.filter((call) => call.startsWith(what));
  return { page, players, controls, gestures, detach, down, move, up, tap, swipe, asked };
}

const channel = (streamId: number) => ({ streamId, name: `Channel ${streamId}`, versions: [] });
/**
 * `playing` counts from 1, like the stream ids: 2 starts on the channel with id 2, at index 1.
 */
async function watchLive(playing = 1, count = 3) {
  const channels = Array.from({ length: count }, (_, i) => channel(i + 1) as unknown as LiveChannel);
  const found = await watch({ kind: 'channel', liveChannel: channels[playing - 1]!, zapChannels: channels });
  const switched: number[] = [];
  vi.spyOn(found.page.parts.channels, 'switchChannel').mockImplementation(async (to) => {
    switched.push(to.streamId);
    found.page.show({ channel: to });
  });
  return { ...found, switched };
}

describe('the controls', () => {
  it('stay on a film that rests after another page, until it plays or the viewer hides them', async () => {
    const { page, players, controls } = await watch();
    players.tellPlaying();
    const comeBack = async () => {
      // The viewer is on another page here. The 5 s that follow outlast the 4 s of the hide timer,
      // so the controls are gone before the return.
      page.parts.otherPages.follow(true);
      players.tell({ kind: 'playing', value: false });
      await wait(5000);
      expect(controls.view.isShown).toBe(false);
      page.parts.otherPages.follow(false);
      await wait(20_000);
      expect(controls.view.isShown).toBe(true);
    };
    await comeBack();
    // Playing ends the wait for play and restarts the timer, so the controls hide again after 4 s.
    players.tell({ kind: 'playing', value: true });
    await wait(4000);
    await comeBack();
    // The first toggle hides the controls and ends the wait for play. The second shows them with
    // an ordinary timer, which is why they go this time although the film still rests.
    controls.toggleControls();
    controls.toggleControls();
    await wait(4000);
    expect(controls.view.isShown).toBe(false);
  });

  it('go after 4 s without a touch, and stay while something needs them', async () => {
    const { controls } = await watch();
    await wait(3900);
    // Restarts the 4 s at 3.9 s. Without it the controls would be gone long before the next check
    // at 7.8 s.
    controls.nudge();
    await wait(3900);
    expect(controls.view.isShown).toBe(true);
    const closeMenu = controls.hold();
    await wait(20_000);
    expect(controls.view.isShown).toBe(true);
    // Releasing the hold starts a full 4 s anew: still visible after 3.9 s, hidden after 4.1 s.
    closeMenu();
    await wait(3900);
    expect(controls.view.isShown).toBe(true);
    await wait(200);
    expect(controls.view.isShown).toBe(false);
  });

  it('come at once, and go when no second tap follows', async () => {
    const { controls, tap } = await watch();
    controls.hideControls();
    await tap(CENTRE);
    expect(controls.view.isShown).toBe(true);
    // The second tap lands within 280 ms. In the centre of an unzoomed picture a double tap does
    // nothing, but it cancels the timer of the first, so the controls stay.
    await tap(CENTRE);
    await wait(1000);
    expect(controls.view.isShown).toBe(true);
    // With the controls visible, a single tap waits to see whether a second follows. It hides them
    // after 280 ms, just before the check at 300 ms.
    await tap(CENTRE);
    expect(controls.view.isShown).toBe(true);
    await wait(300);
    expect(controls.view.isShown).toBe(false);
  });

  // The rows sit on both sides of each limit: 400 ms is still a tap and 401 ms is not, a slide of
  // 15 px is forgiven and one of 25 px is not.
  it.each([
    ['held for 400 ms', 400, CENTRE, true],
    ['held longer', 401, CENTRE, false],
    ['slid a little', 50, [200, 415], true],
    ['slid away', 50, [200, 425], false],
  ] as const)('take a finger that was %s for a tap or not', async (_case, heldMs, end, isTap) => {
    const { controls, down, move, up } = await watch();
    controls.hideControls();
    down(CENTRE);
    await wait(heldMs);
    move(end);
    up(end);
    expect(controls.view.isShown).toBe(isTap);
  });

  it('are out of reach while the screen is locked', async () => {
    const { controls, tap, swipe, down, up, page, asked } = await watch();
    controls.toggleLock();
    await tap(CENTRE);
    await wait(400);
    await tap(RIGHT_EDGE);
    await tap(RIGHT_EDGE);
    swipe([300, 600], [300, 200]);
    down(CENTRE);
    await wait(800);
    up(CENTRE);
    // One tap in the centre, two on the edge, a swipe and a long press make 5 touches.
    expect(controls.view).toMatchObject({ isShown: false, isLocked: true, lockedTouches: 5 });
    expect([...asked('seek'), ...asked('speed'), ...asked('volume')]).toEqual([]);
    // Back is consumed while locked, so the player stays open. After the unlock it returns false.
    expect(controls.handleBack()).toBe(true);
    controls.toggleLock();
    expect(controls.view.isShown).toBe(true);
    expect(controls.handleBack()).toBe(false);
    expect(page.view.zoom.scale).toBe(1);
  });
});

describe('jumps', () => {
  // Each row gives the position, the length, the jump and the expected target. From 110 of 120 s a
  // jump of 10 would reach the very end, so it stops at 112; from 115 it goes to 120. A length of
  // 0 means unknown and sets no upper limit, so 50 becomes 60.
  it.each([
    ['in the middle', 109, 120, 10, 119],
    ['close to the end', 110, 120, 10, 112],
    ['in the last moments', 115, 120, 10, 120],
    ['at the beginning', 4, 120, -10, 0],
    ['in a film of unknown length', 50, 0, 10, 60],
  ])('%s', async (_case, position, duration, by, target) => {
    const { controls, players, asked } = await watch();
    players.tellPlaying({ seconds: position, duration });
    controls.jumps.by(by);
    await wait(0);
    expect(asked('seek')).toEqual([`seek ${target}`]);
  });

  it('by double taps on an edge add up, also while the player still looks for the first place', async () => {
    const { controls, players, tap, asked } = await watch();
    players.tellPlaying({ seconds: 100 });
    // One round takes 50 + 100 + 50 + 150 = 350 ms, so double taps follow each other by more than
    // the 280 ms that jumps must be apart. The player reports no new position meanwhile, so 120
    // and 130 can only come from adding to the target before.
    for (let count = 0; count < 4; count++) {
      await tap(RIGHT_EDGE);
      await wait(100);
      await tap(RIGHT_EDGE);
      await wait(150);
    }
    // The fourth comes too fast.
    expect(asked('seek')).toEqual(['seek 110', 'seek 120', 'seek 130']);
    expect(controls.jumps.tapJump).toEqual({ side: 'right', seconds: 30 });
    expect(controls.view.isShown).toBe(true);
    await wait(800);
    expect(controls.jumps.tapJump).toBeNull();
  });

  it('of half a minute can be taken back for 8 s, but not into another film', async () => {
    const { page, controls, players, asked } = await watch();
    players.tellPlaying({ seconds: 100 });
    // A jump of 29 s, just too short to be taken back. The one from 129 to 159 is 30 s and can be.
    controls.jumps.to(129);
    expect(page.parts.seek.view.undoSeconds).toBeNull();
    // Tells that the player has arrived, so the next jump starts from 129.
    players.tell({ kind: 'position', seconds: 129 });
    controls.jumps.to(159);
    page.parts.seek.undo();
    await wait(0);
    expect(asked('seek')).toEqual(['seek 129', 'seek 159', 'seek 129']);
    controls.jumps.to(400);
    await wait(7900);
    expect(page.parts.seek.view.undoSeconds).toBe(129);
    // Opening another film clears the way back before its 8 s are over, along with any pending
    // target.
    page.openStream('http://tv.example/2');
    expect(page.parts.seek.view).toEqual({ undoSeconds: null, landingSeconds: null });
  });
});

describe('a finger on the bar', () => {
  it('stops the film, holds the controls, and lets it play on from the new place', async () => {
    const { page, controls, players, asked } = await watch();
    players.tellPlaying({ seconds: 100 });
    controls.jumps.beginScrub();
    players.tell({ kind: 'playing', value: false });
    // Far longer than the 4 s of the hide timer, so only a hold can keep the controls here.
    await wait(10_000);
    expect(asked('pause')).toContain('pause');
    expect(controls.view.isShown).toBe(true);
    controls.jumps.endScrub(300);
    await wait(0);
    expect(players.asked.slice(-2)).toEqual(['seek 300', 'play']);
    expect(page.parts.seek.view.undoSeconds).toBe(100);

    // The player's last report still says that it rests, so this scrub ends with the seek alone
    // and no "play" after it.
    players.tell({ kind: 'position', seconds: 300 });
    controls.jumps.beginScrub();
    controls.jumps.endScrub(200);
    await wait(0);
    expect(players.asked.at(-1)).toBe('seek 200');
  });

  it('does nothing to a film that began meanwhile, and leaves none standing when it is called off', async () => {
    const { page, controls, players, asked, detach } = await watch();
    players.tellPlaying({ seconds: 100 });
    controls.jumps.beginScrub();
    // The film changes between the start and the end of the scrub, so the target of 300 s belongs
    // to the old one and must not be sought.
    page.openStream('http://tv.example/2');
    controls.jumps.endScrub(300);
    await wait(0);
    expect(asked('seek')).toEqual([]);
    players.tellPlaying();
    controls.jumps.beginScrub();
    // Detaching in the middle of a scrub has to let the film play on, as no finger is left to end
    // it.
    detach();
    await wait(0);
    expect(players.asked.at(-1)).toBe('play');
  });
});

describe('a long press', () => {
  // Holds for 600 ms, long enough for the press to count as long, and leaves the finger down so
  // that the caller decides how it ends.
  const press = async (given: Awaited<ReturnType<typeof watch>>) => {
    given.controls.hideControls();
    given.down(CENTRE);
    await wait(600);
  };
  it.each<[string, (given: Awaited<ReturnType<typeof watch>>) => void]>([
    ['the finger leaves', ({ up }) => up([10, -40])],
    ['the browser takes the finger', ({ gestures }) => gestures.cancel(1)],
    ['a second finger comes', ({ down }) => down([100, 100], 2)],
    ['the film fails', ({ page }) => page.show({ errorMessage: 'Broken' })],
    ['the controls are taken away', ({ detach }) => detach()],
    ['a new finger tells that the old one has left unheard', ({ down }) => down([100, 100], 7, true)],
  ])('plays at double speed until %s', async (_case, end) => {
    const given = await watch();
    await press(given);
    expect(given.controls.view.isBoosted).toBe(true);
    end(given);
    await wait(0);
    // Exactly one change each way. `endBoost` returns early when no boost runs, so several ends in
    // a row do not set the speed again.
    expect(given.asked('speed')).toEqual(['speed=2', 'speed=1']);
    expect(given.controls.view.isBoosted).toBe(false);
  });

  it('gives the film back the speed that it had', async () => {
    const given = await watch();
    // Set before the press, because `beginBoost` remembers the engine's speed at that moment.
    given.page.engine.setSpeed(1.25);
    await press(given);
    given.controls.endBoost();
    await wait(0);
    expect(given.asked('speed')).toEqual(['speed=1.25', 'speed=2', 'speed=1.25']);
  });

  it('does nothing to a channel', async () => {
    const given = await watchLive();
    await press(given);
    expect(given.asked('speed')).toEqual([]);
  });
});

describe('swipes', () => {
  it('lead through the channels, round and round, one for each', async () => {
    const { controls, swipe, switched } = await watchLive(1);
    swipe([100, 400], [300, 400]);
    expect(switched).toEqual([]); // the controls are in the way
    controls.hideControls();
    // 56 px to the right steps back from channel 1 and wraps to 3. The next swipe runs 280 px to
    // the left and still makes one step, from 3 round to 1. The last one, of 50 px, is too short.
    swipe([100, 400], [156, 400]);
    swipe([300, 400], [20, 410]);
    swipe([300, 400], [250, 400]);
    expect(switched).toEqual([3, 1]);
    expect(controls.view.zap).toMatchObject({ channel: { streamId: 1 }, isShown: true });
    // The panel stays for 1.5 s and then fades for 0.3 s. It is hidden but still present at 1.6 s,
    // and gone at 2 s.
    await wait(1600);
    expect(controls.view.zap?.isShown).toBe(false);
    await wait(400);
    expect(controls.view.zap).toBeNull();
  });

  it('lead away from a channel that fails, and nowhere with a single one', async () => {
    const failing = await watchLive(2);
    failing.page.show({ errorMessage: 'Broken' });
    // The controls are still visible here, which stops a swipe on a working channel but not on a
    // failed one.
    failing.swipe([300, 400], [100, 400]);
    expect(failing.switched).toEqual([3]);
    const single = await watchLive(1, 1);
    single.controls.hideControls();
    single.swipe([300, 400], [100, 400]);
    expect(single.switched).toEqual([]);
  });

  it('rest while a finger is on the list of channels, which stays for 2 s more', async () => {
    const { controls, switched } = await watchLive();
    controls.zap(1);
    controls.holdZapPanel();
    await wait(10_000);
    // Ignored because a finger holds the panel, so `switched` keeps its single entry.
    controls.zap(1);
    expect(switched).toEqual([2]);
    controls.releaseZapPanel();
    await wait(1900);
    expect(controls.view.zap?.isShown).toBe(true);
    await wait(200);
    expect(controls.view.zap?.isShown).toBe(false);
  });

  it('are what the panel is for: buttons keep the controls, and a message takes its place', async () => {
    const { page, controls, switched } = await watchLive();
    controls.stepByButton(1);
    controls.stepByButton(1);
    expect(switched).toEqual([2, 3]);
    expect(controls.view).toMatchObject({ isShown: true, zap: null });
    controls.zap(1);
    controls.holdZapPanel();
    page.show({ errorMessage: 'Broken' });
    expect(controls.view.zap).toBeNull();
    // The message has also ended the hold. The channel is now 1, after the zap wrapped round from
    // 3, so this step leads to 2.
    controls.stepByButton(1);
    expect(switched).toEqual([2, 3, 1, 2]);
  });

  it('on the right half set the volume from where it is', async () => {
    const { page, controls, swipe, down, move, up } = await watch();
    controls.hideControls();
    // On the left half the same kind of swipe leaves the volume alone.
    swipe([100, 400], [100, 700]);
    expect(page.view.volume).toBe(1);
    down([300, 200]);
    // 160 px down takes the volume from 1 to about 0.5.
    move([300, 360]);
    expect(controls.view.volume).toBeCloseTo(0.5);
    up([300, 360]);
    expect(controls.view.volume).toBeNull();
    // A swipe of 600 px up would go past the top, and the volume is held at 1.
    swipe([300, 700], [300, 100]);
    expect(page.view.volume).toBe(1);
  });
});

describe('two fingers', () => {
  it('zoom the picture; one that stays moves it, and a double tap shows all of it again', async () => {
    const { page, down, move, up, tap, controls } = await watch();
    controls.hideControls();
    down([150, 400]);
    down([250, 400], 2);
    // The fingers start 100 px apart and end 200 px apart, which doubles the scale. At 210 px it
    // becomes 2.1, measured between the same two fingers although a third is down.
    move([100, 400]);
    move([300, 400], 2);
    expect(page.view.zoom.scale).toBe(2);
    down([200, 600], 3);
    move([310, 400], 2);
    // A third finger makes nothing jump.
    expect(page.view.zoom.scale).toBeCloseTo(2.1);
    up([200, 600], 3);
    up([310, 400], 2);
    const { x } = page.view.zoom;
    move([120, 400]);
    expect(page.view.zoom.x).toBeCloseTo(x + 20);
    up([120, 400]);
    // Lifting the last finger of a pinch is not a tap, so the controls stay hidden.
    expect(controls.view.isShown).toBe(false);
    const reset = vi.spyOn(page.parts.zoom, 'reset').mockImplementation(() => {});
    await tap(CENTRE);
    await wait(100);
    await tap(CENTRE);
    expect(reset).toHaveBeenCalledOnce();
  });
});
