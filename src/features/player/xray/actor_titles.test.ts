import { expect, it } from 'vitest';
import type { TitleKind } from '#core/titles.ts';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { isCurrentTitle } from './actor_titles.ts';

const playing = (titleKind: TitleKind, title: string, tmdbId?: number) =>
  ({ view: { title }, vodLaunch: { tmdbId }, titleKind }) as PlayerScreenState;

it.each([
  [playing('series', 'Le Port de nuit', 7), { kind: 'series', tmdbId: 7, title: 'Night Harbour' }, true],
  [playing('series', 'Night Harbour'), { kind: 'movie', tmdbId: 9, title: 'Night Harbour' }, false],
  [playing('movie', 'Le Port de nuit', 7), { kind: 'movie', tmdbId: 7, title: 'Night Harbour' }, true],
  [playing('series', 'Le Port de nuit', 7), { kind: 'movie', tmdbId: 7, title: 'Night Harbour' }, false],
  [playing('movie', 'Night Harbour Returns'), { kind: 'movie', tmdbId: 8, title: 'Night Harbour' }, true],
  [playing('movie', 'Night Harbour Returns', 7), { kind: 'movie', tmdbId: 8, title: 'Night Harbour' }, false],
  // Providers give a sequel the id of the first part, and list seasons as series of their own.
  [playing('movie', 'Night Harbour 2', 7), { kind: 'movie', tmdbId: 7, title: 'Night Harbour' }, false],
  [playing('series', 'Night Harbour S02', 7), { kind: 'series', tmdbId: 7, title: 'Night Harbour' }, true],
  [playing('movie', 'Night Harbour Returns'), { kind: 'movie', tmdbId: 9, title: 'Harbour' }, false],
] as const)('%#: tells the playing title from the other titles of an actor', (page, credit, isCurrent) =>
  expect(isCurrentTitle(page, { year: null, ...credit })).toBe(isCurrent),
);
