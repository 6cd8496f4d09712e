import { expect, it } from 'vitest';
import type { PlayerScreenState } from '../page/player_screen_state.ts';
import { isCurrentTitle } from './actor_titles.ts';

const playing = (kind: 'film' | 'episode', title: string, tmdbId?: number) =>
  ({ view: { title }, vodLaunch: { kind, tmdbId } }) as PlayerScreenState;

it.each([
  [playing('film', 'Le Port de nuit', 7), { kind: 'movie', tmdbId: 7, title: 'Night Harbour' }, true],
  [playing('episode', 'Le Port de nuit', 7), { kind: 'movie', tmdbId: 7, title: 'Night Harbour' }, false],
  [playing('film', 'Night Harbour Returns'), { kind: 'movie', tmdbId: 8, title: 'Night Harbour' }, true],
  [playing('film', 'Night Harbour Returns'), { kind: 'movie', tmdbId: 9, title: 'Harbour' }, false],
] as const)('%#: tells the playing title from the other titles of an actor', (page, credit, isCurrent) =>
  expect(isCurrentTitle(page, credit)).toBe(isCurrent),
);
