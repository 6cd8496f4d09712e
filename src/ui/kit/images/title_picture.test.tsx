/*
 * Checks which picture a title ends up with when its addresses are missing, misleading or many.
 * `open` builds one `NetworkImages` on a fake `Image` and a fake `prepareImage`, both fed from a
 * table of addresses and sizes. `draw` renders a title against it as often as a test likes, so
 * what one drawing learned counts in the next. Fake timers run from `open` on, and a test must
 * advance them before a retry can happen.
 */
import { act, render } from '@testing-library/react';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { TitleLook } from '#core/titles.ts';
import { AppNavigator } from '../navigation/navigator.ts';
import { ServicesProvider } from '../services_context.ts';
import { COLOURS_BOX, type PictureFrame } from './choose_picture.ts';
import { decodedImageLimits, NetworkImages } from './network_images.ts';
import { TitlePicture } from './title_picture.tsx';

const device = { isTvDevice: false, performanceTier: 'high' } as const;

/** `pictures` has the size of each address that loads. */
function open(
  pictures: Record<string, readonly [width: number, height: number]>,
  limits = decodedImageLimits(device),
) {
  vi.useFakeTimers();
  // Finds its size in the table by `src`, so `src` must be set, to an address of the table, before
  // the size is read.
  class LoadedImage {
    src = '';
    decode = async () => {};
    get naturalWidth() {
      return pictures[this.src]![0];
    }
    get naturalHeight() {
      return pictures[this.src]![1];
    }
  }
  vi.stubGlobal('Image', LoadedImage);
  onTestFinished(() => void vi.unstubAllGlobals());
  // Null means that the picture is missing. The table is read at each call, so an address added
  // later can load from then on.
  const prepareImage = vi.fn(async (address: string) => (pictures[address] ? address : null));
  const images = new NetworkImages({ prepareImage }, limits);
  return {
    images,
    /** Draws the title anew, and says what is there at first and in the end. */
    async draw(title: Omit<TitleLook, 'name'>, frame: PictureFrame) {
      const { container } = render(
        <ServicesProvider value={{ images, device, navigator: new AppNavigator() }}>
          <TitlePicture title={{ name: 'Dune', ...title }} frame={frame} width={160} height={90} />
        </ServicesProvider>,
      );
      // Joins the kind, the address of the last picture and the text, without the empty ones. Once
      // loaded, the title's own picture is the last `img`, as the colours behind a whole poster
      // are drawn before it.
      const shown = () =>
        [
          container.querySelector<HTMLElement>('[data-shows]')?.dataset.shows,
          [...container.querySelectorAll('img')].at(-1)?.getAttribute('src'),
          container.textContent,
        ]
          .filter(Boolean)
          .join(' ');
      // Read before any awaited load has settled, so it shows what the first render could draw
      // from memory.
      const first = shown();
      await act(() => vi.advanceTimersByTimeAsync(0));
      return { first, shown };
    },
  };
}

it('goes on to the next picture when one is missing, and does not try it again when the title is drawn anew', async () => {
  const { draw } = open({ wide: [1280, 720] });
  const title = { posterUrl: 'gone', backdropUrl: 'wide' };
  const drawn = await draw(title, 'upright');
  expect([drawn.first, drawn.shown()]).toEqual(['filling', 'filling wide']);
  // The first render already has 'wide', so the failure of 'gone' was remembered along with the
  // loaded picture.
  expect((await draw(title, 'upright')).first).toBe('filling wide');
  const without = { posterUrl: 'gone', backdropUrl: null };
  expect((await draw(without, 'wide')).first).toBe('none Dune');
  // A fan draws nothing for a title without a picture, not even its name.
  expect((await draw(without, 'fan')).first).toBe('');
});

it('shows a picture that was missing once the network is back', async () => {
  const pictures: Parameters<typeof open>[0] = {};
  const { draw } = open(pictures);
  const { shown } = await draw({ posterUrl: 'poster', backdropUrl: null }, 'upright');
  expect(shown()).toBe('none Dune');
  pictures.poster = [400, 600];
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(shown()).toBe('filling poster');
});

it('never cuts a poster that was called a wide picture', async () => {
  // 400 by 600 is upright, although the title gives it as a backdrop. The shape found on loading
  // decides, so the poster is drawn whole.
  const { draw } = open({ called_wide: [400, 600] });
  const title = { posterUrl: null, backdropUrl: 'called_wide' };
  expect((await draw(title, 'wide')).shown()).toBe('whole called_wide');
});

it('keeps the posters of a slow television, however many others only give their colours', async () => {
  const pictures = Object.fromEntries(Array.from({ length: 60 }, (_, n) => [`small${n}`, [16, 24] as const]));
  const limits = decodedImageLimits({ isTvDevice: true, performanceTier: 'low' });
  const { images } = open({ ...pictures, poster: [140, 210] }, limits);
  const box = { width: 140, height: 210, fit: 'cover' } as const;
  // The poster loads first, so it is the oldest when the 60 small pictures follow, and would be
  // the first to go if age alone decided.
  for (const address of ['poster', ...Object.keys(pictures)])
    await images.load(address, address === 'poster' ? box : COLOURS_BOX);
  expect(images.peek('poster', box)).toBe('poster');
});
