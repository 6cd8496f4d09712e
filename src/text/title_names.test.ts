import { expect, it } from 'vitest';
import { FILM_ROWS } from './testing/real_films.ts';
import { readTitleName } from './title_names.ts';

it.each(FILM_ROWS)('reads "$name"', ({ name, title, year, languages, quality }) => {
  expect(readTitleName(name)).toMatchObject({ title, year, languages, quality });
});
