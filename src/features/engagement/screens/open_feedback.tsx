import { fadeInRoute } from '#kit/navigation/routes.tsx';
import type { ScreenContext } from '#kit/screen_context.ts';
import { FeedbackScreen, TvFeedbackPanel } from '../pages.ts';
import type { TvFeedbackProps } from './tv/tv_feedback_panel.tsx';

export const openFeedbackScreen = ({ navigator }: ScreenContext, handoffCode?: string) =>
  navigator.push(<FeedbackScreen handoffCode={handoffCode} />, fadeInRoute);

export const openTvFeedback = (
  { navigator }: ScreenContext,
  props: TvFeedbackProps = { source: 'tv_settings' },
) => navigator.push(<TvFeedbackPanel {...props} />, fadeInRoute);
