/*
 * Tests in which order pictures, names and deadlines may reach the header controller, and what it
 * shows after each. `openHeader` starts a controller on fake timers with sources whose promises
 * stay open. A test then delivers artwork, ends a preload or moves the clock by hand, and reads
 * `header.state`. This makes each race repeatable.
 */
import { expect, it, vi } from 'vitest';
import type { TmdbArtwork } from '#features/metadata';
import { DetailHeaderController, type DetailHeaderData } from './detail_header_controller.ts';

/**
 * The size is part of the address, so the tests can see when the gallery asks for another one.
 */
const tmdb = (size: string, name: string) => `https://tmdb/t/p/${size}/${name}.jpg`;

function openHeader(data: Partial<DetailHeaderData>) {
  vi.useFakeTimers();
  // Does nothing until the controller requests artwork, which swaps in the resolver of that
  // request.
  let deliverArtwork = (_: TmdbArtwork) => {};
  const loading = new Map<string, (isLoaded: boolean) => void>();
  const header = new DetailHeaderController({
    fetchArtwork: () => new Promise((resolve) => (deliverArtwork = resolve)),
    preload: (url) => new Promise((resolve) => loading.set(url, resolve)),
    isTmdbImage: (url) => url.startsWith('https://tmdb/'),
  });
  // Must come before the first `show`, since the controller ignores data while no run is current.
  const stop = header.start();
  // Later spreads win: defaults, then the test's data, then `more`. Nothing from an earlier `show`
  // is kept, so a changed name has to be passed again.
  const show = (more: Partial<DetailHeaderData>) =>
    header.refreshHeader({
      tmdbId: 7,
      kind: 'movie',
      name: 'Le phare',
      detailsSettled: true,
      backdropCandidates: [],
      posterCandidates: [],
      preferArtworkBackdrop: true,
      logoTitleAllowed: true,
      ...data,
      ...more,
    });
  show({});
  return {
    header,
    stop,
    show,
    async artwork(artwork: Partial<TmdbArtwork>) {
      // Advancing by 0 ms lets the promise callbacks run without reaching a deadline.
      deliverArtwork({ name: null, backdropUrl: null, logoUrl: null, year: null, ...artwork });
      await vi.advanceTimersByTimeAsync(0);
    },
    async load(url: string, isLoaded = true) {
      // Throws if the controller has not asked for this picture yet, so each call also checks that
      // the preload was started.
      loading.get(url)!(isLoaded);
      await vi.advanceTimersByTimeAsync(0);
    },
  };
}

it('is ready at once when there is nothing to wait for', () => {
  const { header } = openHeader({ tmdbId: null });
  expect(header.state).toMatchObject({
    gallery: null,
    ready: true,
    revealInstantly: true,
    imagesSettled: true,
  });
});

// The blank candidate is dropped. The 200 ms put the header past the 150 ms limit for an instant
// reveal. The provider's picture is requested only after TMDB's has failed, and it then makes the
// header ready.
it("puts TMDB's backdrop first, and waits for the first one that loads", async () => {
  const { header, artwork, load } = openHeader({ backdropCandidates: [' ', 'http://provider/b.jpg'] });
  expect(header.state.gallery).toBeNull();
  await vi.advanceTimersByTimeAsync(200);
  await artwork({ backdropUrl: tmdb('original', 'a') });
  expect(header.state.gallery?.backdropUrls).toEqual([tmdb('w1280', 'a'), 'http://provider/b.jpg']);
  await load(tmdb('w1280', 'a'), false);
  expect(header.state.ready).toBe(false);
  await load('http://provider/b.jpg');
  expect(header.state).toMatchObject({ ready: true, revealInstantly: false, logoUrl: null });
});

// At the deadline the gallery is built without the artwork. TMDB's backdrop then goes to the end,
// because moving it to the front would change the visible picture.
it('gives up waiting after 1.5 s, and then keeps the backdrop on screen in front', async () => {
  const { header, artwork } = openHeader({ backdropCandidates: ['http://provider/b.jpg'] });
  await vi.advanceTimersByTimeAsync(1500);
  expect(header.state).toMatchObject({ ready: true, imagesSettled: false });
  await artwork({ backdropUrl: tmdb('w780', 'a') });
  expect(header.state.gallery?.backdropUrls).toEqual(['http://provider/b.jpg', tmdb('w780', 'a')]);
});

it('shows the poster that comes with the name in another language', () => {
  const { header, show } = openHeader({
    backdropCandidates: [tmdb('w1280', 'b')],
    posterCandidates: [tmdb('w500', 'es')],
  });
  expect(header.state.gallery?.posterUrl).toBe(tmdb('w500', 'es'));
  show({ name: 'The Lighthouse', posterCandidates: [tmdb('w500', 'en'), tmdb('w500', 'es')] });
  expect(header.state.gallery?.posterUrl).toBe(tmdb('w500', 'en'));
});

// A gallery without backdrops is not yet fixed, so it may be built again.
it('rebuilds a gallery that has only a poster when a backdrop arrives', async () => {
  const { header, show } = openHeader({ tmdbId: null, posterCandidates: [tmdb('original', 'p')] });
  expect(header.state.gallery).toEqual({ backdropUrls: [], posterUrl: tmdb('w500', 'p') });
  show({ backdropCandidates: ['http://provider/b.jpg'] });
  expect(header.state.gallery?.backdropUrls).toEqual(['http://provider/b.jpg']);
});

// At 3900 ms the last deadline that has passed is 1500, so the logo still counts. At 4000 ms the
// timer fires before the logo loads, and the title stays text. The third row is a logo that fails
// to load.
it.each([
  [3900, true, 'logo.png'],
  [4000, true, null],
  [100, false, null],
])('after %i ms, a logo that has loaded (%s) gives the title %s', async (delayMs, isLoaded, logoUrl) => {
  const { header, artwork, load } = openHeader({});
  await artwork({ logoUrl: 'logo.png', name: 'Le Phare' });
  await vi.advanceTimersByTimeAsync(delayMs);
  await load('logo.png', isLoaded);
  expect(header.state).toMatchObject({ ready: true, logoUrl });
});

// A blank name leaves the logo undecided, which holds back `ready`. "Le phare" differs from the
// artwork's name, so text wins; once the names agree, the logo is loaded after all.
it('waits for the name, and keeps one that the logo would change', async () => {
  const { header, artwork, load, show } = openHeader({ name: ' ' });
  await artwork({ logoUrl: 'logo.png', name: 'The Lighthouse' });
  expect(header.state.ready).toBe(false);
  show({ name: 'Le phare' });
  expect(header.state).toMatchObject({ ready: true, logoUrl: null });
  show({ name: 'The Lighthouse' });
  await load('logo.png');
  expect(header.state.logoUrl).toBe('logo.png');
});

// The artwork still resolves after `stop`, but the run is no longer current, so the state stays as
// it was and no timer is left.
it('ignores what arrives after the page has closed', async () => {
  const { header, artwork, stop } = openHeader({});
  const { state } = header;
  stop();
  await artwork({ backdropUrl: tmdb('w780', 'a') });
  expect([header.state, vi.getTimerCount()]).toEqual([state, 0]);
});
