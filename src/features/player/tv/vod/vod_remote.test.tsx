/*
 * Tests the remote control of a film together with its page, against a fake player and a fake
 * clock. The helper brings a film to a known position with hidden controls. Each test then presses
 * keys or reports player events, lets time pass, and compares the view or the commands the player
 * received. Expected positions are mostly counted from 600 s, in a film of 3600 s.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import type { Track } from '#platform/contract.ts';
import { mediaCreditsFromJson } from '#provider/catalogue/media_credits.ts';
import { openTestPage, type TestPageOptions } from '../../testing/test_page.ts';
import { ScrubDrag } from './scrub_drag.ts';
import { VodRemote } from './vod_remote.ts';

// Must run before a page is opened, so that its timers are created on the fake clock.
beforeEach(() => void vi.useFakeTimers());
/**
 * The async variant also lets promises settle between timers.
 */
const wait = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

/** A film at 10:00 of 60:00 whose controls have just hidden themselves. */
async function watching(options: TestPageOptions = {}) {
  const { page, players, close } = await openTestPage({
    device: { isTvDevice: true, deviceType: 'TV' },
    launch: { xrayData: mediaCreditsFromJson({ cast: [{ id: 1, name: 'Noor Vale' }] }) },
    ...options,
  });
  const remote = new VodRemote(page);
  // attach returns its own clean-up, which runs when the test ends.
  onTestFinished(remote.attach());
  players.tellPlaying({ seconds: 600, duration: 3600 });
  await wait(100);
  // Ends on exactly 600, the base of the expected seek targets.
  players.tell({ kind: 'position', seconds: 600.1 }, { kind: 'position', seconds: 600 });
  // Far longer than the 5 s after which the bar hides, as the next line confirms.
  await wait(20_000);
  expect(remote.view.isShown).toBe(false);
  // Drops the commands from opening, so that a test sees only those it caused.
  players.asked.length = 0;
  const press = (key: string, repeat = false) => remote.handleKey({ key, repeat });
  const back = async () => {
    // Keeps this Back apart from an earlier one, which would otherwise count as the same double
    // press.
    await wait(400);
    return remote.handleBack();
  };
  const commands = async () => {
    await wait(0);
    // Takes the recorded calls out, so each call of commands returns only what came since the
    // last. Calls other than seek, play, pause and track are dropped.
    return players.asked.splice(0).filter((call) => /^(seek|play$|pause$|track)/.test(call));
  };
  return { page, players, remote, close, press, back, commands };
}

describe('seeking', () => {
  it('scrubs while Right is held, seeks once on release, and Back undoes it', async () => {
    const { remote, players, press, back, commands } = await watching();
    press('ArrowRight');
    await wait(500);
    // The pause belongs to the scrub and must not open the cast strip, as checked below.
    players.tell({ kind: 'playing', value: false });
    // A single repeat event is sent, yet the scrub runs on through the wait until the key-up.
    press('ArrowRight', true);
    await wait(2500);
    expect(await commands()).toEqual(['pause']);
    expect(remote.view.isCastStripOpen).toBe(false);
    remote.handleKeyUp({ key: 'ArrowRight' });
    // 600 + 45 + 45 = 690, sent as one seek, after which the film plays again.
    expect(await commands()).toEqual([`seek ${600 + 9 * 5 + 3 * 15}`, 'play']);
    await back();
    expect(await commands()).toEqual(['seek 600']);
  });

  it('ends a scrub whose key-up is lost with the window focus', async () => {
    const { press, commands } = await watching();
    press('ArrowLeft');
    await wait(900);
    // No key-up follows, so the blur has to end the scrub. The 5 s after it add nothing to the one
    // step back to 590.
    dispatchEvent(new Event('blur'));
    await wait(5000);
    expect(await commands()).toEqual(['pause', 'seek 590', 'play']);
  });

  it('adds quick presses up, also onto a seek that has not landed yet', async () => {
    const { remote, press, commands } = await watching();
    // Three presses add up to 30 s and go out as a single seek to 630. No position is reported
    // before the rewind, which therefore counts from 630 and not from 600.
    press('MediaFastForward');
    press('MediaFastForward');
    press('ArrowRight');
    remote.handleKeyUp({ key: 'ArrowRight' });
    await wait(250);
    press('MediaRewind');
    await wait(250);
    expect(await commands()).toEqual(['seek 630', 'seek 620']);
  });

  it('stops shortly before the end, however long a key is held, and ends the film with another press', async () => {
    const { players, remote, press, commands } = await watching();
    players.tell({ kind: 'position', seconds: 3500 });
    // Acts for 3 s, waits for the pending seek to go out, and returns the last seek only.
    const hold = async (key: () => void) => {
      for (let count = 0; count < 20; count++) {
        key();
        await wait(150);
      }
      await wait(600);
      return (await commands()).filter((call) => call.startsWith('seek')).at(-1);
    };
    // False for the first step alone, as with a real key that is pressed and then held.
    let repeats = false;
    const arrow = () => {
      remote.seeking.stepSeek(1, repeats);
      repeats = true;
    };
    // 3592 is 8 s before the end, where holding stops.
    expect(await hold(arrow)).toBe('seek 3592');
    players.tell({ kind: 'position', seconds: 3592 });
    expect(await hold(() => press('MediaFastForward', true))).toBe('seek 3592');
    // Without the repeat flag this is a new press, which may go on to the very end.
    press('MediaFastForward');
    await wait(250);
    expect(await commands()).toEqual(['seek 3600']);
  });

  it('takes growing steps on the progress bar, and Back drops the preview', async () => {
    const { remote, commands } = await watching();
    // Five steps make 90 s, from 600 to 690, so they cannot all be 10 s long.
    for (let step = 0; step < 5; step++) remote.seeking.stepSeek(1, step > 0);
    expect(remote.seeking.view.pendingTarget).toBe(690);
    remote.handleBack();
    await wait(1000);
    // No seek is sent: the film paused for the preview and resumes where it was.
    expect(await commands()).toEqual(['pause', 'play']);
  });

  it.each([
    ['a tap', [[23, 0]], 10, []],
    [
      'a slow drag',
      [
        [50, 0],
        [100, 500],
      ],
      1000,
      ['pause', 'seek 620', 'play'],
    ],
    [
      'a flick',
      [
        [50, 0],
        [80, 10],
      ],
      20,
      ['pause', 'seek 1234', 'play'],
    ],
    ['a drag past the end', [[99_999, 0]], 1000, ['pause', 'seek 3592', 'play']],
  ])('follows %s', async (_name, moves, endMs, expected) => {
    const { remote, commands } = await watching();
    // Slow drag: the first move has no earlier time, so its speed is 0 and 50 px count once. The
    // next 50 px in 500 ms are 100 px/s, still factor 1. Together 100 px × 0.2 = 20 s, hence 620.
    const drag = new ScrubDrag(remote.seeking, 0);
    for (const [x = 0, atMs = 0] of moves) drag.move(x, atMs);
    // Flick: 30 px in 10 ms are 3000 px/s, factor 8, so the distance is 50 + 240 = 290 px. Lifting
    // 10 ms later adds 3000 × 0.12 × 8 = 2880 px. 3170 px × 0.2 = 634 s, hence 1234.
    drag.end(endMs);
    await wait(400);
    expect(await commands()).toEqual(expected);
  });

  it('forgets undo and preview with a new stream, and hides the bar only after that has opened', async () => {
    const { page, remote } = await watching();
    remote.seeking.beginScrub();
    remote.seeking.scrubTo(900);
    remote.seeking.commitScrub();
    remote.showControls();
    page.show({ isLoading: true });
    expect(page.parts.seek.view).toEqual({ undoSeconds: null, landingSeconds: null });
    // Longer than the usual 5 s, but the countdown starts only when loading ends: still shown
    // after 4.9 s, hidden after 5.
    await wait(12_000);
    page.show({ isLoading: false });
    await wait(4900);
    expect(remote.view.isShown).toBe(true);
    await wait(100);
    expect(remote.view.isShown).toBe(false);
  });
});

it('hides the bar while the film waits for data', async () => {
  const { remote, players } = await watching();
  remote.showControls();
  // Buffering must not prolong the usual 5 s.
  players.tell({ kind: 'buffering', value: true });
  await wait(5000);
  expect(remote.view.isShown).toBe(false);
});

it('keeps the bar on a film that rests after another page, until it plays', async () => {
  const { page, remote, players } = await watching();
  // The film pauses while another page is in front. After the return neither the cast strip opens
  // nor the bar hides, until playback starts the countdown again.
  page.parts.otherPages.follow(true);
  players.tell({ kind: 'playing', value: false });
  await wait(1000);
  page.parts.otherPages.follow(false);
  await wait(20_000);
  expect(remote.view).toMatchObject({ isShown: true, isCastStripOpen: false });
  players.tell({ kind: 'playing', value: true });
  await wait(5000);
  expect(remote.view.isShown).toBe(false);
});

it('opens the cast list on the first pause after another stream has opened', async () => {
  const { page, remote, players } = await watching();
  page.show({ isLoading: true });
  players.tellPlaying({ seconds: 1 });
  page.show({ isLoading: false });
  players.tell({ kind: 'playing', value: false });
  // Enough for the strip to open after a pause.
  await wait(120);
  expect(remote.view.isCastStripOpen).toBe(true);
});

it('goes back through cast strip, bar and panel, and counts a double Back once', async () => {
  const { remote, players, back } = await watching();
  players.tell({ kind: 'playing', value: false });
  await wait(120);
  expect(remote.view.isCastStripOpen).toBe(true);
  await back();
  expect(remote.view).toMatchObject({ isCastStripOpen: false, isShown: false });
  await back();
  expect(remote.view.isShown).toBe(true);
  remote.openPanel('sleep');
  await back();
  expect(remote.view).toMatchObject({ panel: null, isShown: true });
  // Follows the last Back at once, so it is swallowed: reported as handled, but without effect.
  // The next one comes 400 ms later and returns false, as the bar has nothing left to close.
  expect(remote.handleBack()).toBe(true);
  expect(await back()).toBe(false);
});

it("cycles through the stream's own subtitles and off", async () => {
  const { players, press, commands } = await watching();
  // Track 3 is external, so the cycle runs from off through 1 and 2 and back to off.
  const tracks = ['1', '2', '3'].map((id) => ({ id, kind: 'subtitle', isExternal: id === '3' }) as Track);
  players.tell({
    kind: 'tracks',
    tracks: tracks.map((track) => ({ ...track, title: null, language: null })),
  });
  await commands();
  for (const subtitle of [null, '1', '2']) {
    // Reports the selected subtitle before each press, since the next choice depends on it.
    players.tell({ kind: 'track', audio: null, video: null, subtitle });
    press('MediaTrackNext');
  }
  expect(await commands()).toEqual(['track subtitle 1', 'track subtitle 2', 'track subtitle no']);
});

describe('the sleep timer', () => {
  it.each([
    ['television', true, 1],
    ['phone', false, 0],
  ])('starts with the stored default on a %s: %s', async (_name, isTvDevice, closings) => {
    const playbackPreferences = { preferredAudioLang: 'auto', defaultSleepMinutes: 15 } as never;
    const { close } = await openTestPage({ device: { isTvDevice }, services: { playbackPreferences } });
    // One millisecond short of the 15 minutes, to pin down the exact moment of closing.
    await wait(15 * 60_000 - 1);
    expect(close).not.toHaveBeenCalled();
    await wait(1);
    expect(close).toHaveBeenCalledTimes(closings);
  });

  it('is replaced by a later choice', async () => {
    const { page, players, close } = await watching();
    page.parts.sleep.setSleepTimer(15);
    page.parts.sleep.setSleepTimer('endOfEpisode');
    // Passes the 15 minutes of the first choice, which must no longer close the player. The second
    // one waits for the film to complete.
    await wait(16 * 60_000);
    expect(close).not.toHaveBeenCalled();
    players.tell({ kind: 'completed', value: true });
    await wait(0);
    expect(close).toHaveBeenCalledOnce();
  });
});
