/*
 * Follows one film list from loading to merging: ids found for its entries leave the titles shown
 * as they are until `mergeCopies`, which notifies subscribers when entries have become one title.
 */
import { expect, it, vi } from 'vitest';
import type { IdentifiedTitle } from '#features/metadata';
import { openFilms } from '../testing/title_stores.ts';

it('makes one title of two languages when their TMDB ids are found, but not before it is told to', async () => {
  const { films, identities } = await openFilms(
    { name: 'FR - Le Parrain (1972)' },
    { name: 'EN - The Godfather (1972)' },
    { name: 'EN - Heat (1995)' },
    { name: 'DE - Der Pate', tmdb: 238 },
  );
  const namesOf = (titles: readonly { name: string }[]) => titles.map(({ name }) => name);
  const [french, english, heat, german] = films.items;
  const shown = () => namesOf(films.copies.oneOfEach(films.items));
  expect(shown()).toEqual(['Le Parrain', 'The Godfather', 'Heat', 'Der Pate']);
  const onChange = vi.fn();
  films.subscribe(onChange);

  // Raising `revision` is what makes the new id noticeable, since an update with an unchanged
  // revision reads nothing.
  const find = (listedName: string, year: number, tmdbId: number) => {
    identities.found.push({ listedName, year, tmdbId, source: 'search' } satisfies IdentifiedTitle);
    identities.revision++;
  };
  // A title that has no other entry moves nothing.
  find('Heat', 1995, 949);
  films.mergeCopies();
  expect(onChange).not.toHaveBeenCalled();

  find('Le Parrain', 1972, 238);
  find('The Godfather', 1972, 238);
  expect(shown()).toHaveLength(4);
  films.mergeCopies();
  expect(onChange).toHaveBeenCalled();
  // The viewer reads French.
  expect(shown()).toEqual(['Le Parrain', 'Heat']);
  // The title keeps the place of its first copy, the English one, but is shown by the French
  // entry, which suits the viewer better.
  expect(namesOf(films.copies.oneOfEach([english!, heat!, french!]))).toEqual(['Le Parrain', 'Heat']);
  expect(new Set(films.copiesOf(german!))).toEqual(new Set([french, english, german]));
});
