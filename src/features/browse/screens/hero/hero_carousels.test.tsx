/*
 * Tests how the hero carousels keep time, pick logos and load details, by mounting them inside the
 * rendered application and moving a fake clock. A test first awaits open, then uses show to put an
 * element on the stage; showing the same component again updates its props instead of mounting it
 * anew. Time passes inside act, so that the resulting state is rendered before the next
 * expectation. The cases at the end check the rating scale alone and render nothing.
 */
import { act, cleanup, fireEvent, screen } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { renderApp } from '#app/testing/render_app.tsx';
import { catalogueRatingScale, knownTitle, normalisedRating } from '#features/catalogue';
import type { TmdbImages } from '#features/metadata';
import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { Film } from '#provider/catalogue/records.ts';
import { HeroCarousel } from './hero_carousel.tsx';
import { HeroPageCarousel } from './hero_page_carousel.tsx';
import { filmSlide, type HeroProps } from './hero_slide.ts';
import { FilmHeroCarousel } from './title_hero_carousels.tsx';
import { TvHeroCarousel } from './tv_hero_carousel.tsx';

afterEach(() => {
  cleanup();
});

/**
 * A film with nothing known but its id and name, so that whatever a test finds on the screen comes
 * from what the test itself supplied.
 */
const film = (id: number, name: string, rating: number | null = null): Film => ({
  kind: 'movie',
  id,
  name,
  rating,
  displayName: null,
  posterUrl: null,
  backdropUrl: null,
  categoryId: null,
  categoryIds: [],
  addedAt: null,
  isAdult: false,
  containerExtension: null,
  tmdbId: null,
  rawName: null,
  rawNames: [],
  versions: [],
});
/**
 * String takes the place of the translate function. It is not called here, because without a
 * detail filmSlide does not ask for a running time.
 */
const slides = ['One', 'Two', 'Three'].map((name, index) => {
  const movie = film(index, name);
  return filmSlide(String as never, movie, knownTitle(movie, ''), undefined, 10);
});
const props: HeroProps = { slides, autoPlay: true, onSelect() {}, onPlay() {} };

/** Starts the application on real timers, and gives the test a fake clock and a way to show elements. */
async function open(isTelevision = false) {
  vi.stubGlobal(
    'ResizeObserver',
    class {
      /**
       * Observing does nothing, so no change of size is ever reported to the components.
       */
      observe() {}
      disconnect() {}
    },
  );
  // An empty function until Stage renders for the first time and puts its own state setter here.
  const stage = { set: (_: ReactNode) => {} };
  const { services } = await renderApp(<Stage stage={stage} />, { launch: { isTelevision } });
  // Faked after the start, which may need real timers to finish. Promises are not affected, so an
  // async act can still let them settle.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'performance'] });
  return { services, show: (element: ReactNode) => act(async () => stage.set(element)) };
}
function Stage({ stage }: { stage: { set: (element: ReactNode) => void } }) {
  const [element, setElement] = useState<ReactNode>();
  stage.set = setElement;
  return element;
}
/**
 * The void discards the return value, so that act sees a plain synchronous callback.
 */
const pass = (ms: number) => act(() => void vi.advanceTimersByTime(ms));
const shownTitle = () => screen.getByRole('heading', { hidden: true }).textContent;

it('pauses the wide hero under the mouse, in a hidden tab and under another page, and keeps the time left', async () => {
  const { show, services } = await open();
  await show(<HeroPageCarousel {...props} />);
  const hero = screen.getByRole('region');
  // Uses up 4 of the 6 seconds of the first slide. Each pause below then lasts 60 s and must leave
  // the remaining 2 s untouched, which is why one step of 2000 afterwards reaches 'Two'.
  pass(4000);
  for (const [pause, resume] of [
    [() => fireEvent.pointerEnter(hero, { pointerType: 'mouse' }), () => fireEvent.pointerLeave(hero)],
    [
      () => show(<HeroPageCarousel {...props} autoPlay={false} />),
      () => show(<HeroPageCarousel {...props} />),
    ],
    [
      () => act(async () => void services.navigator.push('above', fadeInRoute)),
      () => act(async () => services.navigator.pop()),
    ],
  ] as const) {
    await pause();
    pass(60_000);
    await resume();
    expect(shownTitle()).toBe('One');
  }
  pass(2000);
  expect(shownTitle()).toBe('Two');
  // The first press goes back from 'Two' to 'One', and the second wraps round from the first slide
  // to the last.
  fireEvent.keyDown(hero, { key: 'ArrowLeft' });
  fireEvent.keyDown(hero, { key: 'ArrowLeft' });
  expect(shownTitle()).toBe('Three');
});

it('turns no page under a finger, nor until 4 s and a whole page time after it', async () => {
  const { show } = await open();
  await show(<HeroCarousel {...props} />);
  // From the button that covers the artwork up to its page, and from there to the scrolling strip.
  const pager = screen.getByRole('button', { name: 'One' }).parentElement!.parentElement!;
  const scrollTo = vi.fn();
  // The spy does not move the strip, so the first page stays current and only the request to
  // scroll is observed.
  pager.scrollTo = scrollTo;
  // These 6 s of the 7 s page time must not count later: after the finger lifts come 4000 ms of
  // rest and then 6999 ms without a turn, and the next millisecond brings it.
  pass(6000);
  fireEvent.touchStart(pager);
  pass(60_000);
  fireEvent.touchEnd(pager);
  pass(4000);
  pass(6999);
  expect(scrollTo).not.toHaveBeenCalled();
  pass(1);
  expect(scrollTo).toHaveBeenCalledOnce();
});

it('rotates on a television only while the focus is elsewhere, and never shows the logo of another title', async () => {
  const { show, services } = await open(true);
  // Holds the resolver of each request under its kind and id, so that the test decides when and in
  // which order the answers arrive.
  const respond = new Map<string, (images: TmdbImages) => void>();
  vi.spyOn(services.explorerService, 'getTmdbImages').mockImplementation(
    (id, kind) => new Promise((resolve) => respond.set(`${kind} ${id}`, resolve)),
  );
  vi.spyOn(services.images, 'peek').mockImplementation((address) => address);
  const page = (kind: 'movie' | 'series') => (
    <>
      <TvHeroCarousel
        {...props}
        slides={slides.map((slide, index) => ({ ...slide, kind, tmdbId: index + 1 }))}
      />
      <button type="button">Elsewhere</button>
    </>
  );
  // Both lists use the ids 1 to 3 and the same slide keys, and differ in kind alone. The answer
  // for film 1 arrives when series 1 is on the screen and must not supply its logo.
  await show(page('movie'));
  await show(page('series'));
  await act(async () => respond.get('movie 1')!({ backdrops: [], logos: ['of the film'], posters: [] }));
  expect(screen.queryByRole('img', { name: 'One' })).toBeNull();
  await act(async () => respond.get('series 1')!({ backdrops: [], logos: ['of the series'], posters: [] }));
  expect(screen.getByRole('img', { name: 'One' }).getAttribute('src')).toBe('of the series');

  act(() => screen.getByRole('button', { name: 'Watch' }).focus());
  pass(60_000);
  screen.getByText('1/3');
  act(() => screen.getByText('Elsewhere').focus());
  // Enough for one turn at either television pace, 9 s or 12 s, and too short for a second one.
  pass(12_000);
  screen.getByText('2/3');
});

it('loads the details again for a new list, even when the stream ids repeat', async () => {
  const { show, services } = await open();
  const load = vi.spyOn(services.films, 'load');
  // Each round creates a new record with the id 7. Details remembered by id would leave the first
  // plot on the screen.
  for (const plot of ['First playlist', 'Second playlist']) {
    load.mockResolvedValue({ plot } as Awaited<ReturnType<typeof services.films.load>>);
    await show(<FilmHeroCarousel items={[film(7, 'A film')]} onSelect={() => {}} autoPlay />);
    screen.getByText(plot);
  }
});

// With nothing above 5 in the list, 4.2 counts as out of five and is doubled to 8.4. A 6 beside it
// shows that the scale is ten, so 4.2 stays as it is. Zero means unrated.
it.each([
  [[4.2, null], 8.4],
  [[4.2, 6], 4.2],
  [[0, 0], null],
])('reads the first of the ratings %j as %s', (ratings, shown) => {
  const scale = catalogueRatingScale(ratings.map((rating) => film(1, '', rating)));
  expect(normalisedRating(ratings[0]!, scale)).toBe(shown);
});
