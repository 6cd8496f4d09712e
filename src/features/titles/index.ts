export { openTitleInPlaylist } from './opener/open_title.tsx';
export { openContentLink, openShareLink } from './opener/open_title_links.ts';
export { preloadTitlePages } from './opener/title_pages.ts';
