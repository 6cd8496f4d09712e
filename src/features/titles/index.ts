export { openContentLink, openShareLink } from './open_title_links.ts';
