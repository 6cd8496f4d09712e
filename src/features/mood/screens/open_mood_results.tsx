import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { freeTextRequest } from '../services/mood_pick.ts';
import { MoodFlowScreen } from './flow/mood_flow_screen.tsx';
import { MoodResultsScreen } from './touch/mood_results_screen.tsx';

/** On a television the page has its own field for changing the wish. */
export const openMoodResults = (
  screen: ScreenContext,
  wish: string,
  { isTvDevice }: { isTvDevice: boolean },
) =>
  screen.navigator.push(
    isTvDevice ? (
      <MoodFlowScreen initialWish={wish} />
    ) : (
      <MoodResultsScreen request={freeTextRequest(wish)} />
    ),
    fadeInRoute,
  );
