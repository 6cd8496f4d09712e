import type { Examples } from '../gallery/examples.ts';
import { TipsCarousel } from './tips_carousel.tsx';

const Tips = () => (
  <div style={{ display: 'grid', gap: 24, minHeight: 140 }}>
    <TipsCarousel look="card" intervalMs={4000} maxWidth="34em" />
    <TipsCarousel look="line" intervalMs={4000} maxWidth="320px" />
  </div>
);

export default { TipsCarousel: Tips } satisfies Examples;
