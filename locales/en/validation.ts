const validation = {
  emailRequired: 'Please enter your e-mail address',
  invalidEmail: 'This e-mail address is not valid',
  passwordTooShort: 'The password needs at least 8 characters',
  passwordsNotMatch: 'The two passwords are not the same',
  urlRequired: 'Please enter the address',
  invalidUrlFormat: 'This is not an address. It should look like this: http://server.example:8080',
  usernameRequiredXtream: 'Please enter the user name',
  passwordRequiredXtream: 'Please enter the password',
  macAddressRequired: 'Please enter the MAC address',
} as const;
export default validation;

declare module 'i18next' {
  interface Texts {
    validation: typeof validation;
  }
}
