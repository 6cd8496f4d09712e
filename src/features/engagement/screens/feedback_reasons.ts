/** The reasons offered in the exit survey, in display order. */
export const EXIT_REASONS = [
  'playlist_not_working',
  'add_failed',
  'missing_feature',
  'bugs_slow',
  'other_app',
  'no_subscription',
  'other',
] as const;

export const ADD_FAILED_REASONS = [
  'single_link',
  'credentials_refused',
  'dont_know',
  'works_elsewhere',
  'other',
] as const;

export const TV_PROBLEM_REASONS = [
  'add_failed',
  'playback',
  'slow',
  'missing_content',
  'epg',
  'other',
] as const;

export type FeedbackReason = (
  | typeof EXIT_REASONS
  | typeof ADD_FAILED_REASONS
  | typeof TV_PROBLEM_REASONS
)[number];

/** How adding a playlist has gone so far. It is sent along with feedback about that. */
export interface AddFailureStats {
  readonly failures: number;
  readonly lastErrorCode: string | null;
}
