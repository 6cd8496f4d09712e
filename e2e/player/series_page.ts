/*
 * Opens a made-up series in the watch page and offers a way to seek in it. Texts and the picture
 * come from the demo world, while episodes, versions and callbacks are built inside the page,
 * because functions cannot be passed into it from the test. The callbacks share one small record
 * of what plays.
 */
import type { Page } from '@playwright/test';
import { series } from '#local-services/world.ts';
import type { HostProcess } from '../support/host_process.ts';
import { waitForPicture } from './film_page.ts';

/**
 * Opens a demo series cut down to two seasons of two episodes, each just long enough for the up-next card.
 * Its second version is announced as mp4 but served only as mkv. The addresses end in "?episode=S1E2".
 */
export async function playShortSeries(page: Page, host: HostProcess) {
  const { names, tmdbId, backdropPath } = series(2);
  await page.evaluate(
    ({ still, ...given }) => {
      const seasonOf = (season: number) =>
        [1, 2].map((episodeNum) => ({
          id: `S${season}E${episodeNum}`,
          episodeNum,
          season,
          title: `The harbour at night, part ${episodeNum}`,
          containerExtension: 'mkv',
          plot: null,
          duration: null,
          releaseDate: null,
          rating: null,
          movieImage: still,
          videoWidth: null,
          videoHeight: null,
        }));
      // The index serves as the id: HD is 0 and SD is 1.
      const versions = ['HD', 'SD'].map((quality, id) => ({
        id,
        quality,
        label: quality,
        rank: 0,
        isBackup: false,
        containerExtension: 'mp4',
        qualityKnown: true,
      }));
      // Updated by the two change callbacks, so that a new episode keeps the version and a new
      // version keeps the episode. After a switch to SD, episode S1E2 resolves to
      // /clips/sd/150.mkv?episode=S1E2.
      const playing = { episodeId: 'S1E1', id: 0 };
      const addressOf = (id: number, episodeId: string) =>
        new URL(`/clips/${id ? 'sd' : 'hd'}/150.mkv?episode=${episodeId}`, watch.clip).href;
      watch.open({
        ...given,
        kind: 'episode',
        seriesId: '2',
        trackChoiceKeys: ['series:2'],
        subtitle: 'S1 E1 - The harbour at night, part 1',
        genres: ['Drama'],
        backdropUrl: still,
        streamUrl: addressOf(0, 'S1E1'),
        seasonEpisodes: seasonOf(1),
        // Season 1 leads to season 2, and null after that ends the series.
        nextSeason: (after) => (after === 1 ? { seasonNumber: 2, episodes: seasonOf(2) } : null),
        resolveEpisodeUrl: async ({ id }) => addressOf(playing.id, id),
        onEpisodeChanged: ({ id }) => Object.assign(playing, { episodeId: id }),
        versions,
        versionStreamId: 0,
        resolveVersionUrl: async (id, container) =>
          container === 'mkv'
            ? addressOf(id, playing.episodeId)
            : new URL('/clips/none.mp4', watch.clip).href,
        onVersionChanged: ({ id }) => Object.assign(playing, { id }),
      });
    },
    { title: names.en, tmdbId, still: `${host.services}/t/p/w780${backdropPath}` },
  );
  await waitForPicture(page);
}

export const seekTo = (page: Page, seconds: number) =>
  page.evaluate((to) => watch.page.engine.seek(to), seconds);
