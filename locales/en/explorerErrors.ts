const explorerErrors = {
  genericError: 'Something went wrong. Please try again.',
} as const;
export default explorerErrors;

declare module 'i18next' {
  interface Texts {
    explorerErrors: typeof explorerErrors;
  }
}
