import { createCatalogueJobs, type ItemForm } from '#core/storage/catalogue_jobs.ts';
import type { Film } from './films.ts';

const form: ItemForm<Film> = {
  toJson: (film) => film,
  fromJson: ({ streamId, name, logo, categoryIds, rating, tmdbId, rawNames, resolutions }) =>
    typeof streamId === 'number'
      ? ({ streamId, name, logo, categoryIds, rating, tmdbId, rawNames, resolutions } as Film)
      : null,
};
export const { readCatalogueList, writeCatalogueList, packCatalogueList } = createCatalogueJobs({
  movies: form,
  series: form,
  channels: form,
});

export async function fail() {
  throw new RangeError('as expected');
}
