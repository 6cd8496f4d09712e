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
