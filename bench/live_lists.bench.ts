/*
 * Measures how quickly long lists react, first by touch on a phone and then by keys on a
 * television, with 30,000 channels in 500 categories. Plain pages with hardly any content go
 * through the same helpers and give the yardsticks, so the browser's own share can be told apart.
 * The provider serves both hosts and is closed last, while the phone's host is gone before the
 * television part starts. Each key measurement begins where the one before left the focus.
 */
import { chromium, type Page } from '@playwright/test';
import { openLiveTv, press } from '../e2e/support/by_keys.ts';
import { addPlaylist, signIn } from '../e2e/support/by_touch.ts';
import { GuideProvider } from '../e2e/support/guide_provider.ts';
import { HostProcess } from '../e2e/support/host_process.ts';
import { finishSetUp } from '../e2e/support/set_up.ts';
import { chromium as executablePath } from '../scripts/chromium.mjs';
import { pressKeys, scroll } from './frames.ts';
import { report } from './report.ts';

const CHANNELS = 30_000;
const CATEGORIES = 500;
const TIMES = 20;

/** Milliseconds from each press until the frame that shows its rows has been drawn, in their order. */
const pressAll = (page: Page, times: number) =>
  page.evaluate(
    async ([count]) => {
      // Takes the last `count` matching buttons in document order. The plain page has just as
      // many, so there all are pressed.
      const pressed = [...document.querySelectorAll<HTMLElement>('button, [role=button]')]
        .filter(({ textContent }) => /^Category \d/.test(textContent))
        .slice(-count);
      const taken: number[] = [];
      for (const button of pressed) {
        // A pause, as a viewer would make to read the list.
        await new Promise((resolve) => setTimeout(resolve, 150));
        const begin = performance.now();
        button.click();
        // Category 481 has to show a row named exactly `Home 481`. The plain page below keeps to
        // the same naming, so one check works for both.
        const name = `Home ${Number(/\d+/.exec(button.textContent)![0])}`;
        const isThere = () => [...document.querySelectorAll('b')].some((row) => row.textContent === name);
        do {
          await new Promise(requestAnimationFrame);
        } while (!isThere());
        // An animation frame callback runs before its frame is drawn. A message posted from there
        // is handled afterwards, so the time includes the drawing.
        const { port1, port2 } = new MessageChannel();
        await new Promise((resolve) => {
          port1.onmessage = resolve;
          port2.postMessage(null);
        });
        taken.push(performance.now() - begin);
      }
      // Sorted from fastest to slowest, since the callers take the middle and the last.
      return taken.sort((a, b) => a - b);
    },
    [times] as const,
  );
/** Opens the guide with all channels, at the first one. */
async function openGuide(page: Page) {
  // Twenty pages up reach the top from wherever earlier presses left the focus, so the arrows that
  // follow can be counted from there.
  const toTop = Array.from({ length: 20 }, () => 'PageUp');
  await press(page, 'ArrowLeft', ...toTop, 'ArrowDown', 'ArrowDown', 'Enter');
  await press(page, ...toTop, 'ArrowUp', 'ArrowRight', 'Enter', 'ArrowDown');
}
/**
 * Expects numbers in ascending order. Of 20 it takes index 10, the eleventh.
 */
const middle = (sorted: readonly number[]) => sorted[Math.floor(sorted.length / 2)]!;

const browser = await chromium.launch({ executablePath });
const phone = { viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true };
const plain = await browser.newPage(phone);
await plain.setContent('<nav></nav><main></main>');
await plain.evaluate((times) => {
  for (let i = 1; i <= times; i++) {
    const button = document.createElement('button');
    button.textContent = `Category ${i}`;
    button.onclick = () => {
      document.querySelector('main')!.innerHTML = `<p><b>Home ${i}</b></p>`.repeat(10);
    };
    document.querySelector('nav')!.append(button);
  }
}, TIMES);
/**
 * Taken before the provider and the host start, so neither competes with it for the processor.
 */
const yardstick = await pressAll(plain, TIMES);

const names = Array.from({ length: CATEGORIES }, (_, i) => `Category ${i + 1}`);
const provider = await GuideProvider.start('Home', CHANNELS, names);
const host = await HostProcess.start();
const page = await browser.newPage(phone);
await signIn(page, host, 'ada@example.org');
await addPlaylist(page, provider);
await finishSetUp(page);
await page.getByRole('button', { name: 'TV', exact: true }).click({ timeout: 60_000 });
await page
  .getByText('Home 1', { exact: true })
  .filter({ visible: true })
  .first()
  .waitFor({ timeout: 60_000 });
// Waits for the background work that follows adding a playlist.
await page.waitForTimeout(5000);
const taken = await pressAll(page, TIMES);

report({
  what: `Another of ${CATEGORIES} categories with ${CHANNELS} channels, until its rows are drawn`,
  value: middle(taken),
  unit: 'ms',
  yardstick: { what: 'ten plain rows', value: middle(yardstick) },
  goal: 'under 100 ms',
});
report({
  what: 'The slowest of them',
  value: taken.at(-1)!,
  unit: 'ms',
  yardstick: { what: 'ten plain rows', value: yardstick.at(-1)! },
});
// Frees the processor for the television part. The provider stays, because the second host loads
// its playlist too.
await host.dispose();

/**
 * At 40 pixels a frame, six seconds come nowhere near the end of 3,000,000 pixels, so the
 * yardstick keeps scrolling throughout.
 */
const empty = await browser.newPage({ viewport: { width: 1280, height: 720 } });
await empty.setContent(
  `<div id="list" style="height:100vh;overflow:auto"><div style="height:3000000px"></div></div>`,
);
const emptyScroll = await scroll(empty, '#list');
await empty.setContent('<button>One</button><button>Two</button>');
// Moves the focus to the next button, or back to the first when there is none. Each key thus
// changes something visible, without which it might lead to no frame and `pressKeys` would throw.
await empty.evaluate(() => {
  addEventListener('keydown', () =>
    ((document.activeElement?.nextElementSibling as HTMLElement) ?? document.querySelector('button')).focus(),
  );
});
const emptyKey = await pressKeys(empty, ['ArrowRight']);
await empty.close();

const tvHost = await HostProcess.start({ args: ['--tv'] });
const tv = await browser.newPage({ viewport: { width: 1280, height: 720 } });
await tv.goto(tvHost.address);
await openLiveTv(tv, tvHost, 'ada', `${provider.address}/get.php?username=ada&password=ada`);
await tv.waitForTimeout(5000);
const listKey = await pressKeys(tv, ['ArrowDown']);
/**
 * The three keys take turns, 40 presses each, and the result is one percentile over all of them
 * together.
 */
const categoryKey = await pressKeys(tv, ['ArrowLeft', 'ArrowDown', 'Enter']);
await openGuide(tv);
await tv.waitForTimeout(2000);
const guideKey = await pressKeys(tv, ['ArrowDown']);
/**
 * Finds the scroller inside the focused element, so this has to follow the key presses that leave
 * the focus in the guide.
 */
const guide = await scroll(tv, ':focus [class*=scroller]');

for (const [what, value] of [
  ['A channel down in the list of a television', listKey],
  ['Into the categories, one down and into its channels', categoryKey],
  ['A channel down in the guide', guideKey],
] as const)
  report({
    what,
    value,
    unit: 'ms',
    yardstick: { what: 'between two plain buttons', value: emptyKey },
    goal: 'within a frame, 16 ms',
  });
// More is better here, unlike in the other reports, so the goal is a lower bound.
report({
  what: 'Frames a second while the guide scrolls',
  value: guide.framesPerSecond,
  unit: 'frames',
  yardstick: { what: 'an empty list', value: emptyScroll.framesPerSecond },
  goal: 'above 55',
});
report({
  what: 'Longest task meanwhile (0: none over 50 ms)',
  value: guide.longest,
  unit: 'ms',
  yardstick: { what: 'an empty list', value: emptyScroll.longest },
});
await browser.close();
await tvHost.dispose();
provider.close();
process.exit();
