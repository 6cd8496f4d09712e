export type { BrowseServices } from './browse_services.ts';
export { CategoryIndexCache } from './data/category_index.ts';
export { FilmRows } from './data/film_rows.ts';
export { SeriesRows } from './data/series_rows.ts';
export { CataloguePlatforms } from './hub_data/catalogue_platforms.ts';
export { HubStore } from './hub_data/hub_store.ts';
export { CatalogueBrowserScreen } from './pages.ts';
export { useEntriesWithPicture } from './screens/shared/use_entries_with_picture.ts';
export { useListRows } from './screens/shared/use_list_rows.ts';
