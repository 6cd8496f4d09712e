export type { BrowseServices } from './browse_services.ts';
export { CatalogSource } from './data/catalog_source.ts';
export { CategoryIndexCache } from './data/category_index.ts';
export { CatalogBrowserScreen } from './pages.ts';
