export type { BrowseServices } from './browse_services.ts';
export { CategoryIndexCache } from './data/category_index.ts';
export { CatalogMatchIndex } from './hub_data/catalog_match_index.ts';
export { CatalogPlatforms } from './hub_data/catalog_platforms.ts';
export { CatalogBrowserScreen } from './pages.ts';
