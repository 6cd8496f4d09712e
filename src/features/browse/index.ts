export type { BrowseServices } from './browse_services.ts';
export { CategoryIndexCache } from './data/category_index.ts';
export { CataloguePlatforms } from './hub_data/catalogue_platforms.ts';
export { HubStore } from './hub_data/hub_store.ts';
export { CatalogueBrowserScreen } from './pages.ts';
