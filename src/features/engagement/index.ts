export { ExitFeedbackSheet, type ExitSurveyResult } from './screens/phone/exit_feedback_sheet.tsx';
export { showExitFeedbackDialog } from './screens/tv/exit_feedback_dialog.tsx';
export { type Feedback, type FeedbackSendResult, FeedbackService } from './services/feedback_service.ts';
