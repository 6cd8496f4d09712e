/**
 * Supplies the English texts of the introduction that a new user pages through. The prefixes s1 to
 * s4 tie a body to its title; s1 has a body but no title key of its own. The keys are sorted by
 * name, so their order here is not that of display.
 */
const onboarding = {
  continue: 'Continue',
  getStarted: 'Get started',
  language: 'Language',
  s1Body: 'All your television in one place: live channels, films and series from your own playlist.',
  s2Body: 'Films and series sorted by what you like, with trailers, casts and the best version of each.',
  s2Title: 'Find what suits you',
  s3Body: 'Today’s programmes, your teams’ matches, and a reminder before they begin.',
  s3Title: 'Never miss a moment',
  s4Body: 'Begin on the phone and go on watching on the television. Everyone at home has a profile.',
  s4Title: 'On all your screens',
  skip: 'Skip',
  welcome: 'Welcome to Korvello',
} as const;
export default onboarding;

declare module 'i18next' {
  interface Texts {
    onboarding: typeof onboarding;
  }
}
