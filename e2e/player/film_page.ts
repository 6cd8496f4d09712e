import { expect, type Page } from '@playwright/test';
import type { PlayerLaunch } from '#features/player';
import { castOf, directorOf, film, series } from '#local-services/world.ts';
import type { HostProcess } from '../support/host_process.ts';

const PASSWORD = 'correct horse';

export async function loadWatchPage(page: Page) {
  await page.goto('/watch_page/index.html');
  await page.waitForFunction(() => 'watch' in globalThis);
}

/** `mac`: the playlist is that of a set-top box. */
export async function signInToWatch(
  page: Page,
  host: HostProcess,
  name: string,
  { viewer = 'demo', mac }: { viewer?: string; mac?: string } = {},
) {
  const email = `${name}@example.org`;
  const body = JSON.stringify({ email, password: PASSWORD });
  await fetch(`${host.services}/weather/accounts`, { method: 'POST', body });
  await loadWatchPage(page);
  await page.evaluate((given) => watch.signIn(...given), [email, PASSWORD, viewer, mac] as const);
}

/** Reads a property from libmpv itself. */
export const propertyOf = (page: Page, property: string) =>
  page.evaluate(
    (name) =>
      watch.players
        .at(-1)
        ?.get(name)
        .catch(() => null),
    property,
  );

export const FILM = film(3);

/** A demo film with its cast. */
export function filmLaunch(host: HostProcess): Partial<PlayerLaunch> {
  const photo = (path: string) => `${host.services}/t/p/w185${path}`;
  const director = directorOf(FILM);
  return {
    title: FILM.names.en,
    tmdbId: FILM.tmdbId,
    filmId: 3,
    trackChoiceKeys: ['movie:3'],
    year: FILM.year,
    genres: ['Drama'],
    xrayData: {
      cast: castOf(FILM).map(({ person, character }) => ({
        id: person.tmdbId,
        name: person.name,
        character,
        profileUrl: photo(person.profilePath),
        gender: person.gender,
      })),
      crew: [{ name: director.name, job: 'Director', profileUrl: null }],
      keywords: ['harbour', 'betrayal'],
      trivia: [{ type: 'tagline', text: 'No way back.' }],
      facts: [],
    },
  };
}

/** Opens the launch on a ten-minute clip and waits for its picture. */
export async function play(page: Page, launch: Partial<PlayerLaunch>) {
  await page.evaluate((given) => watch.open({ streamUrl: watch.clip, ...given }), launch);
  await waitForPicture(page);
}

/** Opens the first of three episodes of a demo series, each a ten-minute clip. */
export async function playSeries(page: Page) {
  const { names, tmdbId } = series(2);
  await page.evaluate(
    (given) => {
      const seasonEpisodes = [1, 2, 3].map((episodeNum) => ({
        id: `${episodeNum}`,
        episodeNum,
        season: 1,
        title: `Chapter ${episodeNum}`,
        containerExtension: 'mkv',
        plot: null,
        duration: null,
        releaseDate: null,
        rating: null,
        movieImage: null,
        videoWidth: null,
        videoHeight: null,
      }));
      const resolveEpisodeUrl = async () => watch.clip;
      watch.open({
        ...given,
        kind: 'episode',
        seriesId: '2',
        trackChoiceKeys: ['series:2'],
        streamUrl: watch.clip,
        seasonEpisodes,
        resolveEpisodeUrl,
      });
    },
    { title: names.en, tmdbId },
  );
  await waitForPicture(page);
}

export const waitForPicture = (page: Page) =>
  page.waitForFunction(() => {
    const { page: player } = watch;
    return player && !player.isDisposed && !player.view.intro && player.engine.state.positionSeconds > 0;
  });

/** Title pages are not the subject here, so the links to them are only recorded. */
export async function recordTitleLinks(page: Page) {
  const opened: { name: string; title?: string; isPlayerOpen: boolean }[] = [];
  await page.exposeFunction('recordLink', (link: (typeof opened)[number]) => opened.push(link));
  await page.evaluate(() => {
    const { titleLinks, navigator } = watch.services;
    titleLinks.open = async (name, link) =>
      Reflect.get(globalThis, 'recordLink')({ ...link, name, isPlayerOpen: navigator.routes.length > 1 });
  });
  return opened;
}

export const expectSubtitleFile = (page: Page, name: RegExp) =>
  expect.poll(async () => `${await propertyOf(page, 'current-tracks/sub/title')}`).toMatch(name);
