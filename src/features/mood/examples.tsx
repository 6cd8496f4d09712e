import type { Examples } from '#kit/gallery/examples.ts';
import { MoodFlowScreen } from './screens/flow/mood_flow_screen.tsx';

export default {
  MoodFlowScreen: () => <MoodFlowScreen />,
  'MoodFlowScreen with a wish': () => <MoodFlowScreen initialWish="A funny film for the whole family" />,
  'MoodFlowScreen with moods': () => <MoodFlowScreen firstStep="selection" />,
} satisfies Examples;
