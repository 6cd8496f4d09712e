const feedback = {
  exit: {
    title: 'Why are you leaving?',
    body: 'Your answer helps us to get better. Nothing is deleted yet.',
    messageHint: 'Anything else? (optional)',
    skip: 'Skip',
    continue: 'Continue',
  },
  reason: {
    playlist_not_working: 'My playlist does not work',
    add_failed: 'I could not add my playlist',
    missing_feature: 'Something is missing',
    bugs_slow: 'Errors, or too slow',
    other_app: 'I use another app',
    no_subscription: 'I have no provider any more',
    other: 'Something else',
  },
} as const;
export default feedback;

declare module 'i18next' {
  interface Texts {
    feedback: typeof feedback;
  }
}
