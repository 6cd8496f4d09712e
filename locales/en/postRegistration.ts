const postRegistration = {
  stepOf: 'Step {{current}} of {{total}} · {{label}}',
} as const;
export default postRegistration;

declare module 'i18next' {
  interface Texts {
    postRegistration: typeof postRegistration;
  }
}
