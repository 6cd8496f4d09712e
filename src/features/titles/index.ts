export { openContentLink, openShareLink } from './opener/open_title_links.ts';
export { openTitleInPlaylist } from './opener/open_title.tsx';
export { preloadTitlePages } from './opener/title_pages.ts';
