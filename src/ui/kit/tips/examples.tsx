/*
 * Shows the card and the line variant of the tips carousel, both changing every four seconds and
 * visible at once, as neither has a delay.
 */
import type { Examples } from '../gallery/examples.ts';
import { TipsCarousel } from './tips_carousel.tsx';

const Tips = () => (
  <div style={{ display: 'grid', gap: 24, minHeight: 140 }}>
    <TipsCarousel variant="card" intervalMs={4000} maxWidth="34em" />
    <TipsCarousel variant="line" intervalMs={4000} maxWidth="320px" />
  </div>
);

export default { TipsCarousel: Tips } satisfies Examples;
