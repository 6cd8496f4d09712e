import { expect, it } from 'vitest';
import { castOf, channel, directorOf, film, series, titleById, titlesWith } from './world.ts';

it('gives each title and channel a name of its own', () => {
  const names = new Set<string>();
  const guideIds = new Set<string>();
  for (let index = 0; index < 3000; index++) {
    names.add(film(index).names.fr).add(series(index).names.fr);
    guideIds.add(channel(index).guideId);
  }
  expect(names.size).toBe(6000);
  expect(guideIds.size).toBe(3000);
});

it('knows a title by its number, and its people know the title', () => {
  for (const title of [film(12), film(41), series(3), film(612)]) {
    expect(titleById(title.kind, title.tmdbId)).toEqual(title);
    const people = [directorOf(title), ...castOf(title).map((role) => role.person)];
    for (const who of people) expect(titlesWith(who, 150)).toContainEqual(title);
  }
});
