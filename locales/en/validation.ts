const validation = {
  emailRequired: 'Please enter your e-mail address',
  invalidEmail: 'This e-mail address is not valid',
  passwordTooShort: 'The password needs at least 8 characters',
  passwordsNotMatch: 'The two passwords are not the same',
} as const;
export default validation;

declare module 'i18next' {
  interface Texts {
    validation: typeof validation;
  }
}
