/*
 * Wraps the feature's screens so that their code is loaded on demand. Each `import()` sits inside
 * a function, so loading this module does not load the screens; a static import of one of them
 * elsewhere could undo that.
 */
import { lazyOpener, lazyPage } from '#kit/navigation/lazy_page.tsx';

export const DiscoverScreen = lazyPage(
  async () => (await import('./screens/discovery/discover_screen.tsx')).DiscoverScreen,
);
export const SetupReadyPanel = lazyPage(
  async () => (await import('./screens/discovery/setup_ready_panel.tsx')).SetupReadyPanel,
);
export const TvDiscoverPanel = lazyPage(
  async () => (await import('./screens/tv/tv_discover_panel.tsx')).TvDiscoverPanel,
);
/**
 * `index.ts` does not export this page or `TvFeedbackPanel`, unlike the others here.
 */
export const FeedbackScreen = lazyPage(
  async () => (await import('./screens/touch/feedback_screen.tsx')).FeedbackScreen,
);
export const TvFeedbackPanel = lazyPage(
  async () => (await import('./screens/tv/tv_feedback_panel.tsx')).TvFeedbackPanel,
);
/**
 * This is a function to call, not a component to render, hence `lazyOpener`.
 */
export const showAddFailedFeedbackSheet = lazyOpener(
  async () => (await import('./screens/touch/add_failed_feedback_sheet.tsx')).showAddFailedFeedbackSheet,
);
export const ExitFeedbackSheet = lazyPage(
  async () => (await import('./screens/touch/exit_feedback_sheet.tsx')).ExitFeedbackSheet,
);
export const showExitFeedbackDialog = lazyOpener(
  async () => (await import('./screens/tv/exit_feedback_dialog.tsx')).showExitFeedbackDialog,
);
