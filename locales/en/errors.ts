const errors = {
  tryAgain: 'Try again',
  unexpected: 'Something went wrong',
} as const;
export default errors;

declare module 'i18next' {
  interface Texts {
    errors: typeof errors;
  }
}
