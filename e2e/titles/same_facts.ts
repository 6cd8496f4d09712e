import { expect, type Page } from '@playwright/test';
import { demoPlaylist } from '#local-services/testing.ts';
import { overviewOf } from '#local-services/titles/overviews.ts';
import { film, series, type Title } from '#local-services/world.ts';
import type { RecordedHost } from '../support/backend_recorder.ts';
import type { App } from '../support/signed_in.ts';

/** Both have French names, which TMDB's English data do not show. The series also lacks a year. */
const TITLES = [film(49), series(3)];

/** What is said of the provider's own files rather than of the title. */
const OF_THE_FILES = /(?: · )?\b(?:SD|HD|FHD|4K)\b|^(?:Full HD.*|English|French|\d+ min|Download|Version)$/;

/**
 * The lines between the top of the page and its cast. The name may become that of the title's
 * logo, if it loads in time.
 */
async function readFacts(page: Page, { names }: Title) {
  const [facts = ''] = (await page.locator('body').innerText()).split(/^Cast/m);
  const lines = facts.replaceAll(names.en, names.fr).split('\n');
  return lines.flatMap((line) => line.replace(OF_THE_FILES, '').trim() || []);
}

/** Opens a film and a series of the demo provider through each of its protocols, and compares their pages. */
export async function expectSameFacts(
  page: Page,
  app: App,
  { requests }: RecordedHost,
  search: {
    open(): Promise<void>;
    /** `shown` matches the name of the list and that of TMDB, which takes its place once it is known. */
    openTitle(name: string, shown: RegExp): Promise<void>;
    return(): Promise<void>;
  },
) {
  const expected = new Map<string, string[]>();
  let { playlistId } = app;
  for (const type of ['XTREAM', 'M3U', 'MAC_PORTAL'] as const) {
    if (type !== 'XTREAM') {
      // The pages also offer the versions of other playlists.
      await app.call(`DELETE /playlists/${playlistId}`);
      playlistId = await app.addPlaylist(demoPlaylist(app.demoAddress, { type }));
    }
    await app.open();
    // The page begins with the playlist that it knows, and the television's search is emptied for another one.
    await expect.poll(() => requests.some(({ call }) => call.includes(playlistId))).toBe(true);
    await search.open();
    for (const title of TITLES) {
      const name = title.names.fr;
      await search.openTitle(name, new RegExp(`${name}|${title.names.en}`));
      await expect(page.getByText(overviewOf(title, 'en')).first(), `${name}, ${type}`).toBeVisible();
      await expect(page.getByText(/^Cast/).first()).toBeAttached();
      await expect.poll(() => readFacts(page, title), `${name}, ${type}`).toContain(name);
      if (type === 'XTREAM') expected.set(name, await readFacts(page, title));
      await expect.poll(() => readFacts(page, title), `${name}, ${type}`).toEqual(expected.get(name));
      await search.return();
    }
  }
}
