export type { EngagementServices } from './engagement_services.ts';
export {
  DiscoverScreen,
  ExitFeedbackSheet,
  SetupReadyPanel,
  showAddFailedFeedbackSheet,
  showExitFeedbackDialog,
  TvDiscoverPanel,
} from './pages.ts';
export { EngagementPromptService } from './providers/engagement_prompt_service.ts';
export { FEATURE_HINTS, FeatureHintsProvider } from './providers/feature_hints_provider.ts';
export { FeatureHints } from './screens/discovery/feature_hints.tsx';
export { offerWhatsNew } from './screens/discovery/offer_whats_new.ts';
export { useFeatureHint } from './screens/discovery/use_feature_hint.ts';
export { EngagementPromptHost } from './screens/engagement_prompt_host.tsx';
export type { AddFailureStats } from './screens/feedback_reasons.ts';
export { openFeedbackScreen, openTvFeedback } from './screens/open_feedback.tsx';
export { AddFailedFeedbackCard } from './screens/touch/add_failed_feedback_card.tsx';
export type { ExitSurveyResult } from './screens/touch/exit_feedback_sheet.tsx';
export { TvFeatureHighlights } from './screens/tv/tv_feature_highlights.tsx';
export { FeedbackService } from './services/feedback_service.ts';
