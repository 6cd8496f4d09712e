import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import { type FactPlace, titleFacts } from './title_facts.ts';

const t = ((key: string, values: object = {}) =>
  [Object.values(values).join(':'), key.split('.').at(-1)].join(' ')) as TFunction;

const FILM = {
  kind: 'movie',
  year: 2024,
  rating: 7.25,
  minutes: 104,
  duration: null,
  seasonCount: null,
  episodeCount: null,
  genres: [],
  director: 'Ann',
  quality: 'FHD',
} as const;
const SERIES = { ...FILM, kind: 'series', rating: 0, minutes: 27, seasonCount: 2, episodeCount: 16 } as const;
it.each<[FactPlace, string, string]>([
  ['phone', '2024 | 1:44 hoursMinutes | 7,3 | FHD', '2024 | 27 perEpisode | FHD'],
  [
    'wide',
    '2024 | 1:44 hoursMinutes | 7,3 | FHD',
    '2024 | 27 perEpisode | 2 totalSeasons | 16 totalEpisodes | FHD',
  ],
  ['tv', '2024 | 1:44 hoursMinutes | Ann | 7,3 | FHD', '2024 | 27 minutes | Ann | FHD'],
  ['tvColumn', '2024 | 7,3', '2024'],
])('lists the facts for %s', (place, film, series) => {
  const listed = [FILM, SERIES].map((known) =>
    titleFacts({ t, language: 'fr' }, place, known)
      .map(({ text }) => text)
      .join(' | '),
  );
  expect(listed).toEqual([film, series]);
});
