import type { Examples } from '#kit/gallery/examples.ts';
import { LiveTvScreen } from './pages.ts';

export default {
  LiveTvScreen: () => <LiveTvScreen isActive onAddSource={() => {}} />,
} satisfies Examples;
