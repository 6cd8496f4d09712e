import type { Locator } from '@playwright/test';
import { film, type Title } from '#local-services/world.ts';
import type { App } from '../support/signed_in.ts';

interface ListedFilm {
  readonly title: Title;
  /** As an English viewer has to read it everywhere. */
  readonly name: string;
  /** Under all of these the search has to find it. */
  readonly names: readonly string[];
}

/** All of them are listed in another language than the viewer's, and most in a second one as well. */
const FILMS = [34, 42, 46, 52, 54, 58, 62, 66, 68, 70].map(film);

type Row = { stream_id: number | string; name: string; tmdb: number | string };

/**
 * Marks the films as favourites and as begun, as somebody who reads another language would have left them.
 */
export async function beginFilms(app: App): Promise<ListedFilm[]> {
  const films = `${app.demoAddress}/player_api.php?username=demo&password=demo&action=get_vod_streams`;
  const rows = (await (await fetch(films)).json()) as Row[];
  const begun = [];
  for (const title of FILMS) {
    const { tmdbId, names, originalLanguage } = title;
    const listed = rows.filter(({ tmdb }) => Number(tmdb) === tmdbId);
    const isCalled = (name: string) =>
      listed.some((row) => row.name.toLowerCase().includes(name.toLowerCase()));
    const listedNames = Object.values(names).filter(isCalled);
    const row = listed.find(({ name }) => !name.toLowerCase().includes(names.en.toLowerCase()))!;
    const own = listedNames.find((name) => row.name.toLowerCase().includes(name.toLowerCase()))!;
    await app.call('POST /favorites/movies', { tmdbId, title: own });
    await app.call('PUT /watch-progress', {
      streamId: Number(row.stream_id),
      mediaType: 'movie',
      title: own,
      tmdbId,
      playlistId: app.playlistId,
      positionMs: 60_000,
      durationMs: 600_000,
    });
    const all = new Set([names.en, names[originalLanguage], ...listedNames]);
    begun.push({ title, name: names.en, names: [...all] });
  }
  return begun;
}

/** Tells the pictures of two tiles apart. Their addresses end with the size in which each is drawn. */
export async function pictureOf(tile: Locator) {
  const source = await tile.locator('img').first().getAttribute('src');
  return source!
    .split('/')
    .at(-1)!
    .replace(/-\d+x\d+.*/, '');
}
