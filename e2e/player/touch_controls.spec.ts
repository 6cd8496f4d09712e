/*
 * Sends touches to the player page and checks what they do to the controls, the picture, the sound
 * and the channel. Touches go in through a DevTools session, while the page's global `watch` opens
 * a film or channel and shows the view's state, and `ask` reads the last player itself. Tests
 * begin with `watchFilm` or `watchChannel`, which hand out fingers only when playback is under
 * way. Most expectations are polled, because the page and the player answer a touch in their own
 * time.
 */
import type { CDPSession, Page } from '@playwright/test';
import type { TouchControls } from '../../src/features/player/touch/touch_controls.ts';
import { buildPage } from '../support/build_page.ts';
import { expect, test } from '../support/test.ts';

test.beforeAll(() => buildPage('e2e/support/watch_page'));

/**
 * Counted in CSS pixels from the top left of the view. A place may lie outside it, as y = -20 does
 * in the first test.
 */
type Place = readonly [x: number, y: number];

/** Sends real touch events, which the browser handles as it does on a phone. */
class Fingers {
  /**
   * A constructor cannot wait for the session to open, so fingers come from `on`.
   */
  private constructor(private readonly session: CDPSession) {}
  static async on(page: Page) {
    return new Fingers(await page.context().newCDPSession(page));
  }
  /** Pass every finger that touches the screen now; the others count as lifted. */
  send(type: 'touchStart' | 'touchMove' | 'touchEnd' | 'touchCancel', ...places: Place[]) {
    // A finger's id is its place in the list, so callers must name the fingers in the same order
    // in each event. Two places get the ids 0 and 1. With no place the list is empty, as touchEnd
    // and touchCancel require.
    const touchPoints = places.map(([x, y], id) => ({ x, y, id }));
    return this.session.send('Input.dispatchTouchEvent', { type, touchPoints });
  }
  /** Sends both events at once: on a busy machine, waiting between them would make a long press. */
  tap(place: Place) {
    return Promise.all([this.send('touchStart', place), this.send('touchEnd')]);
  }
  doubleTap(place: Place) {
    // Start, end, start and end all leave before the first answer is back, so the pause between
    // the taps does not depend on the machine.
    return Promise.all([this.tap(place), this.tap(place)]);
  }
  async slide(from: Place, to: Place, steps = 8) {
    await this.send('touchStart', from);
    await this.glide(from, to, steps);
    await this.send('touchEnd');
  }
  /**
   * Moves a finger that is already down and leaves it down, so the caller decides when it lifts.
   * The starting place is not sent again: from x 100 to x 300 in 8 steps, the first move is to 125
   * and the last to exactly 300.
   */
  async glide(from: Place, to: Place, steps = 8) {
    for (let step = 1; step <= steps; step++)
      await this.send('touchMove', [
        from[0] + ((to[0] - from[0]) * step) / steps,
        from[1] + ((to[1] - from[1]) * step) / steps,
      ]);
  }
}

const start = async (page: Page) => {
  await page.goto('/watch_page/index.html');
  // The page's own script sets `watch`, and a call that uses it earlier would throw.
  await page.waitForFunction(() => 'watch' in globalThis);
};
async function watchFilm(page: Page) {
  await start(page);
  await page.evaluate(() =>
    watch.open({
      streamUrl: watch.clip,
      title: 'The Long Way Home (2019)',
      rating: 7.04,
      startPositionMs: 100_000,
      genres: ['Drama', 'Adventure'],
      plot: 'A sailor who lost his ship walks across a country that has forgotten him, and finds that the road is longer than the sea ever was.',
      cast: [
        { id: 1, name: 'Ada Winter', character: 'The sailor', profileUrl: null, gender: null },
        { id: 2, name: 'Tom Field', character: null, profileUrl: null, gender: null },
      ],
    }),
  );
  // The film is opened at 100,000 ms, so a time above 100 s shows that it began there and is
  // running.
  await expect.poll(() => position(page)).toBeGreaterThan(100);
  // While an intro is still in the view, the tests would not yet be touching the plain player.
  await expect.poll(() => page.evaluate(() => watch.page.view.intro)).toBeNull();
  return Fingers.on(page);
}
/**
 * Reads from the last player in the list. A failed read becomes null and then 0, and a missing
 * player gives undefined and then NaN, so a poll that waits for a larger number simply goes on.
 */
const ask = async (page: Page, property: string) =>
  Number(
    await page.evaluate(
      (name) =>
        watch.players
          .at(-1)
          ?.get(name)
          .catch(() => null),
      property,
    ),
  );
const position = (page: Page) => ask(page, 'time-pos');
/**
 * Hidden controls stay in the document and are marked by an attribute. When the screen is locked
 * the element is gone, and this would wait for it.
 */
const areControlsShown = (page: Page) =>
  page.getByTestId('controls').evaluate((element) => !element.hasAttribute('data-hidden'));
const expectControls = (page: Page, isShown: boolean) =>
  expect.poll(() => areControlsShown(page)).toBe(isShown);
/** Shows the controls afresh, so that they do not hide just before the next tap. */
async function showControls(page: Page) {
  await page.evaluate(() => (watch.page.controls as TouchControls).showControls());
  await expectControls(page, true);
  await page.waitForTimeout(300);
}

const PASSWORD = 'correct horse';
const EMAIL = 'zapper@example.org';
/** Signs in to an account with the demo playlist and opens a channel. */
async function watchChannel(page: Page) {
  // The account must exist already, since this only signs in to it.
  await start(page);
  // The function runs in the page and cannot see this file's constants, so they travel as its
  // argument.
  await page.evaluate((given) => watch.signIn(...given), [EMAIL, PASSWORD, 'demo'] as const);
  await page.evaluate(() => {
    const { liveTv, liveTuner } = watch.services;
    // Three channels are enough to show wrapping at both ends, and more than two versions of each
    // leave a quality to pick.
    const channels = liveTv.channels.filter(({ versions }) => versions.length > 2).slice(0, 3);
    // Not awaited here: the position polled below tells when the channel plays.
    void liveTuner.playLiveChannel(channels[0]!, { channels });
  });
  await expect.poll(() => position(page)).toBeGreaterThan(0);
  return Fingers.on(page);
}

/** Turns the phone on its side. A browser refuses to resize its window while the player fills the screen. */
async function turnToSide(page: Page) {
  const session = await page.context().newCDPSession(page);
  // Places used after the turn belong to a view 844 wide and 390 high, whose middle is 422, 195.
  const side = { width: 844, height: 390, deviceScaleFactor: 1, mobile: true };
  await session.send('Emulation.setDeviceMetricsOverride', side);
}
const zoom = (page: Page) => page.evaluate(() => watch.page.view.zoom.scale);

test('a film obeys the finger', async ({ page }) => {
  const fingers = await watchFilm(page);
  await expectControls(page, false);

  // Taken before the tap, so the time measured covers the whole stay of the controls, which must
  // be longer than 3.5 s.
  const tappedAt = Date.now();
  await fingers.tap([195, 250]);
  await expectControls(page, true);
  await expectControls(page, false);
  expect(Date.now() - tappedAt).toBeGreaterThan(3500);

  const before = await position(page);
  await fingers.doubleTap([370, 300]);
  await expect(page.getByText('+10s')).toBeVisible();
  await expect.poll(() => position(page)).toBeGreaterThan(before + 9.5);
  await expectControls(page, false);

  // A finger that leaves the page, and one that the system takes away.
  for (const end of ['touchEnd', 'touchCancel'] as const) {
    // Nothing follows the start, so the finger rests, and a long press doubles the speed for as
    // long as it lasts.
    await fingers.send('touchStart', [195, 250]);
    await expect.poll(() => ask(page, 'speed')).toBe(2);
    // Above the upper edge of the page. The speed must hold there until the finger ends or is
    // cancelled.
    await fingers.send('touchMove', [195, -20]);
    expect(await ask(page, 'speed')).toBe(2);
    await fingers.send(end);
    await expect(page.getByText('2x')).toHaveCount(0);
    await expect.poll(() => ask(page, 'speed')).toBe(1);
  }

  await turnToSide(page);
  // The fingers start 100 px apart round the middle and end 180 px apart, at 332 and 512, so the
  // scale becomes 180 / 100 = 1.8.
  await fingers.send('touchStart', [372, 195], [472, 195]);
  for (const reach of [60, 75, 90]) await fingers.send('touchMove', [422 - reach, 195], [422 + reach, 195]);
  await expect.poll(() => zoom(page)).toBeCloseTo(1.8, 1);
  await fingers.send('touchEnd');
  await fingers.doubleTap([422, 195]);
  await expect.poll(() => zoom(page)).toBe(1);

  await fingers.slide([700, 100], [700, 200]);
  // The view and the player are asked separately, since the slide has to reach both.
  await expect.poll(() => page.evaluate(() => watch.page.view.volume)).toBeCloseTo(0.36, 1);
  expect(await ask(page, 'volume')).toBeLessThan(50);
});

test('the bar leads through a film, and back; a locked screen holds', async ({ page }) => {
  const fingers = await watchFilm(page);
  await turnToSide(page);
  await showControls(page);
  const { y, height } = (await page.getByRole('slider').boundingBox())!;
  const at = y + height / 2;
  await fingers.send('touchStart', [200, at]);
  await fingers.glide([200, at], [600, at]);
  // Text is matched in part, so any number of seconds after the five minutes will do.
  await expect(page.getByText('+05:')).toBeVisible();
  // Longer than untouched controls stay up. The finger on the bar must keep them shown and the
  // film paused.
  await page.waitForTimeout(4500);
  expect(await areControlsShown(page)).toBe(true);
  expect(await page.evaluate(() => watch.page.engine.state.isPlaying)).toBe(false);
  await fingers.send('touchEnd');
  // Five minutes beyond a start at 100 s is past 400 s.
  await expect.poll(() => position(page)).toBeGreaterThan(400);
  // The film was left between 1:40 and 1:59, so only the minute is named.
  await page.getByRole('button', { name: 'Back to 01:' }).tap();
  await expect.poll(() => position(page)).toBeLessThan(130);
  expect(await page.evaluate(() => watch.page.engine.state.isPlaying)).toBe(true);

  await page.getByRole('button', { name: 'Lock the controls' }).tap();
  const volume = await page.evaluate(() => watch.page.view.volume);
  // On an unlocked screen these would skip forward and change the volume, and going back could
  // leave the film. Here none of them may have an effect.
  await fingers.doubleTap([820, 200]);
  await fingers.slide([700, 100], [700, 300]);
  await page.goBack();
  // There is no change to poll for, so a fixed wait gives an unwanted one time to show.
  await page.waitForTimeout(500);
  expect(await position(page)).toBeLessThan(135);
  expect(await page.evaluate(() => watch.page.view.volume)).toBe(volume);
  await expect(page.getByTestId('controls')).toHaveCount(0);
  await page.getByRole('button', { name: 'Unlock the controls' }).tap();
  await expectControls(page, true);
});

test('swipes lead round the channels; a picked quality is asked for, also after a restart', async ({
  page,
  host,
}) => {
  const body = JSON.stringify({ email: EMAIL, password: PASSWORD });
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body });
  const fingers = await watchChannel(page);
  // Tells the channel's place in the zap list, -1 if it is not there, and the quality whose stream
  // id is in the address now playing. The slash and the dot round the id keep 12 from matching 112
  // or 123.
  const playing = () =>
    page.evaluate(() => {
      const { view, address } = watch.page;
      const { streamId, versions } = view.channel!;
      const place = view.zapChannels.findIndex((channel) => channel.streamId === streamId);
      return { place, quality: versions.find((one) => address.includes(`/${one.streamId}.`))?.quality };
    });
  await expectControls(page, false);
  // Where a thumb swipes, nothing may come up between two channels.
  await fingers.slide([100, 500], [300, 500]);
  // A swipe to the right goes back, and from the first of three channels that leads round to the
  // last.
  await expect.poll(playing).toMatchObject({ place: 2 });
  await page.waitForTimeout(300);
  // The panel hides 1.5 s after a zap, and a busy machine can take longer to deliver the next touch. So its
  // timer is held from the zap until that touch, and then runs unless the panel notices the finger.
  await page.evaluate(() => {
    const controls = watch.page.controls as TouchControls;
    const stop = controls.subscribe(() => {
      // Other changes are passed over. The listener removes itself once the panel names the first
      // channel, where the next swipe leads.
      if (controls.view.zap?.channel !== watch.page.view.zapChannels[0]) return;
      stop();
      // A microtask runs after the code that announced the change, so the hold does not cut into
      // it.
      queueMicrotask(() => controls.holdZapPanel());
      // Capturing on the window comes before the listeners of elements inside the page, so the
      // timer runs again before the panel can notice the finger. Later touches are left alone.
      addEventListener('touchstart', () => controls.releaseZapPanel(), { capture: true, once: true });
    });
  });
  // To the left is forward, so place 2 wraps round to place 0, which the list calls 1/3.
  await fingers.slide([300, 500], [100, 500]);

  // Under a resting finger the list stays.
  const list = page.getByText('1/3');
  await list.waitFor();
  await fingers.send('touchStart', [350, 770]);
  await expect.poll(playing).toMatchObject({ place: 0 });
  // Longer than the 1.5 s after which the panel would hide by itself.
  await page.waitForTimeout(2500);
  await expect(list).toBeVisible();
  await fingers.send('touchEnd');
  await expect(list).toHaveCount(0);

  // A panel that was open when the channel failed no longer keeps the controls visible.
  await showControls(page);
  await page.getByRole('button', { name: 'Guide' }).tap();
  await page.waitForTimeout(4500);
  expect(await areControlsShown(page)).toBe(true);
  await page.evaluate(() => watch.page.show({ errorMessage: 'Broken' }));
  await expect(page.getByRole('button', { name: 'Try again' })).toBeVisible();
  await page.evaluate(() => watch.page.show({ errorMessage: null }));
  await expectControls(page, false);

  await showControls(page);
  await page.getByRole('button', { name: 'Quality' }).tap();
  await page.waitForTimeout(4500);
  await page.getByRole('menuitemradio', { name: '720p' }).tap();
  // The menu's 720p is the version that the channel's data calls HD.
  await expect.poll(playing).toEqual({ place: 0, quality: 'HD' });
  await expect(page.getByRole('button', { name: 'Quality: 720p' })).toBeEnabled();

  await host.restart();
  // Requests of the context share their cookies with its pages, so any cookie set by this answer
  // is there when the page opens again.
  await page.context().request.get(host.address);
  await watchChannel(page);
  // Read once and not polled: the channel already plays, and it must have started in the quality
  // picked before the restart.
  expect(await playing()).toEqual({ place: 0, quality: 'HD' });
});
