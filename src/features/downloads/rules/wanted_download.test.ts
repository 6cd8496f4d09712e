import { expect, it } from 'vitest';
import { groupRows } from '#provider/catalogue/group_rows.ts';
import { isDownloadOf, type WantedDownload, wantedEpisode, wantedFilm } from './wanted_download.ts';

const filmOf = (...rows: object[]) => wantedFilm(groupRows('movie', rows)[0]!);
const [coast] = groupRows('series', [{ series_id: 1, name: 'Coast HD' }]);
const second = wantedEpisode(coast!, { season: 1, episodeNum: 2, id: '812' });

const film = { kind: 'movie', contentId: 7, title: 'Arena' } as const;
const episode = {
  kind: 'episode',
  contentId: 812,
  title: 'Coast · S1E2 · The Pier',
  seasonNumber: 1,
  episodeNumber: 2,
} as const;

it.each<[string, Parameters<typeof isDownloadOf>[0], WantedDownload, boolean]>([
  ['the film of its id', film, filmOf({ stream_id: 7, name: 'Arena HD' }), true],
  ['another film that has got its id', film, filmOf({ stream_id: 7, name: 'Bridge' }), false],
  ['the film under a new id', film, filmOf({ stream_id: 9, name: 'FR - Arena 4K' }), true],
  [
    'the film with a better version in front',
    film,
    filmOf({ stream_id: 7, name: 'Arena HD' }, { stream_id: 8, name: 'Arena 4K' }),
    true,
  ],
  [
    'the film under another name',
    { ...film, tmdbId: 5 },
    filmOf({ stream_id: 9, name: 'Arène', tmdb: 5 }),
    true,
  ],
  [
    'a sequel with its TMDB id',
    { ...film, title: 'Arena II', tmdbId: 5 },
    filmOf({ stream_id: 9, name: 'Arena III', tmdb: 5 }),
    false,
  ],
  ['a remake', { ...film, tmdbId: 5 }, filmOf({ stream_id: 7, name: 'Arena', tmdb: 6 }), false],
  ['a favourite', { ...film, tmdbId: 5 }, { kind: 'movie', name: '', tmdbId: 5, ids: [] }, true],
  ['the episode', episode, second, true],
  ['the episode in another version of the series', { ...episode, contentId: 90 }, second, true],
  ['another episode that had its id', { ...episode, episodeNumber: 3 }, second, false],
  ['the episode by its id alone', { ...episode, episodeNumber: undefined }, second, true],
  ['an episode of another series', { ...episode, title: 'Delta · S1E2' }, second, false],
  ['an episode with the id of a film', episode, filmOf({ stream_id: 812, name: 'Coast' }), false],
])('takes a download for %s', (_, download, wanted, isMeant) => {
  expect(isDownloadOf(download, wanted)).toBe(isMeant);
});
