/*
 * Drives the touch controls with fake player events and checks when a pause brings up X-Ray. Each
 * test starts from `watching`, which opens a page with one cast member and lets the film play.
 * Time is faked, so a pause and its opening delay pass in one awaited step.
 */
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { mediaCreditsFromJson } from '#provider/catalogue/media_credits.ts';
import { openTestPage } from '../testing/test_page.ts';
import { TouchControls } from '../touch/touch_controls.ts';

beforeEach(() => void vi.useFakeTimers());
const CREDITS = mediaCreditsFromJson({ cast: [{ id: 1, name: 'Noor Vale' }] });

async function watching() {
  const { page, players } = await openTestPage({ launch: { xrayData: CREDITS } });
  const controls = new TouchControls(page);
  onTestFinished(controls.attach());
  // Playback must have started once: `XRayPause` ignores a pause before the first play.
  players.tellPlaying({ seconds: 60 });
  // The 300 ms match `OPEN_AFTER_MS`, so a timer started by this event has just fired when
  // `isOpen` is read.
  const setPlaying = async (value: boolean) => {
    players.tell({ kind: 'playing', value });
    await vi.advanceTimersByTimeAsync(300);
    return controls.xray.isOpen;
  };
  return { page, players, controls, setPlaying };
}

it('opens on a pause and holds the controls; once closed it waits for the next pause', async () => {
  const { page, controls, setPlaying } = await watching();
  expect(await setPlaying(false)).toBe(true);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(controls.view.isShown).toBe(true);
  expect(controls.handleBack()).toBe(true);
  // The copy is a new object, so the page listener starts the opening timer again. Only the
  // dismissal by `handleBack` keeps the screen closed.
  page.show({ xrayData: { ...CREDITS } });
  expect(await setPlaying(false)).toBe(false);
  await setPlaying(true);
  expect(await setPlaying(false)).toBe(true);
  expect(await setPlaying(true)).toBe(false);
});

// The last case still has a keyword, which is enough for `hasXRayData`, but opening on a pause
// asks for a cast.
it.each<[string, (test: Awaited<ReturnType<typeof watching>>) => void]>([
  ['scrubbing', ({ controls }) => controls.jumps.beginScrub()],
  ['locked', ({ controls }) => controls.toggleLock()],
  ['buffering', ({ players }) => players.tell({ kind: 'buffering', value: true })],
  ['at the end', ({ players }) => players.tell({ kind: 'completed', value: true })],
  ['without a cast', ({ page }) => page.show({ xrayData: { ...CREDITS, cast: [], keywords: ['heist'] } })],
])('stays closed on a pause while %s', async (_name, arrange) => {
  const test = await watching();
  arrange(test);
  expect(await test.setPlaying(false)).toBe(false);
});

it('comes back after a paused film has loaded again', async () => {
  const { page, controls, setPlaying } = await watching();
  await setPlaying(false);
  // Loading closes the screen without marking it as dismissed, which is why it may return.
  page.show({ isLoading: true });
  expect(controls.xray.isOpen).toBe(false);
  page.show({ isLoading: false });
  await vi.advanceTimersByTimeAsync(300);
  expect(controls.xray.isOpen).toBe(true);
});

it('opens on a pause during buffering as soon as the picture is there', async () => {
  const { players, controls, setPlaying } = await watching();
  players.tell({ kind: 'buffering', value: true });
  // This timer runs out while the film still buffers and opens nothing. The end of buffering
  // starts another.
  await setPlaying(false);
  players.tell({ kind: 'buffering', value: false });
  await vi.advanceTimersByTimeAsync(300);
  expect(controls.xray.isOpen).toBe(true);
});
