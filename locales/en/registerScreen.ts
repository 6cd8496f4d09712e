const registerScreen = {
  and: ' and the ',
  backToLogin: 'Back to sign-in',
  checkYourEmail: 'Check your inbox',
  emailResentSuccess: 'The e-mail is on its way again',
  errorSending: 'The e-mail could not be sent. Please try again.',
  iAcceptThe: 'I accept the ',
  privacyPolicy: 'privacy policy',
  resendEmail: 'Send the e-mail again',
  termsOfService: 'terms of use',
  verificationEmailSent: 'We have sent a link to {{email}}. Open it on this device to start.',
} as const;
export default registerScreen;

declare module 'i18next' {
  interface Texts {
    registerScreen: typeof registerScreen;
  }
}
