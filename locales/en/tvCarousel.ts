const tvCarousel = {
  hintDetails: 'Details',
} as const;
export default tvCarousel;

declare module 'i18next' {
  interface Texts {
    tvCarousel: typeof tvCarousel;
  }
}
