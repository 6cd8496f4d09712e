/**
 * Supplies the hero carousel's labels; a min of 42 turns perEpisode into "~42 min/ep".
 */
const heroCarousel = {
  trending: 'Trending',
  info: 'Info',
  moreInfo: 'More info',
  perEpisode: '~{{min}} min/ep',
} as const;
export default heroCarousel;

declare module 'i18next' {
  interface Texts {
    heroCarousel: typeof heroCarousel;
  }
}
