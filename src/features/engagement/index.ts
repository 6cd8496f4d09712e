export type { EngagementServices } from './engagement_services.ts';
export {
  DiscoverScreen,
  ExitFeedbackSheet,
  SetupReadyPanel,
  showAddFailedFeedbackSheet,
  showExitFeedbackDialog,
  TvDiscoverPanel,
} from './pages.ts';
export { FeatureHints } from './screens/discovery/feature_hints.tsx';
export { offerWhatsNew } from './screens/discovery/offer_whats_new.ts';
export type { ReadyText } from './screens/discovery/setup_ready_panel.tsx';
export { useFeatureHint } from './screens/discovery/use_feature_hint.ts';
export { EngagementPromptHost } from './screens/engagement_prompt_host.tsx';
export type { AddFailureStats } from './screens/feedback_reasons.ts';
export { openFeedbackScreen, openTvFeedback } from './screens/open_feedback.tsx';
export { AddFailedFeedbackCard } from './screens/touch/add_failed_feedback_card.tsx';
export type { ExitSurveyResult } from './screens/touch/exit_feedback_sheet.tsx';
export { TvFeatureHighlights } from './screens/tv/tv_feature_highlights.tsx';
export { visibleFeatures } from './services/feature_catalogue.ts';
export { FeedbackService } from './services/feedback_service.ts';
export { EngagementPromptStore } from './stores/engagement_prompt_store.ts';
export { FEATURE_HINTS, FeatureHintsStore } from './stores/feature_hints_store.ts';
