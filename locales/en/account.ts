const account = {
  accountDeleted: 'Your account has been deleted',
  changePassword: 'Change password',
  changePasswordSubtitle: 'Other devices will have to sign in again.',
  confirmNewPassword: 'New password again',
  copyEmail: 'Copy e-mail address',
  deleteAccount: 'Delete account',
  deleteAccountConfirm: 'Delete your account?',
  deleteAccountMessage:
    'Your profiles, playlists, favourites and history are deleted for good, on all devices.',
  deletePermanently: 'Delete for good',
  deleting: 'Deleting your account…',
  deletionError: 'The account could not be deleted. Please try again.',
  emailCopied: 'E-mail address copied',
  fillAllFields: 'Please fill in both fields',
  guestSignOutMessage: 'You have no account yet: what you have set up here would be lost.',
  loginEmail: 'Signed in as',
  newPassword: 'New password',
  passwordChangeError: 'The password could not be changed. Please try again.',
  passwordChanged: 'Your password is changed',
  passwordMinLength: 'The password needs at least 8 characters',
  passwordsDoNotMatch: 'The two passwords are not the same',
  save: 'Save',
  signOut: 'Sign out',
  signOutConfirm: 'Sign out?',
  signOutMessage:
    'Your account’s data is removed from this device, and your downloads are deleted. What is saved in your account is there again when you sign in.',
  signingOut: 'Signing out…',
} as const;
export default account;

declare module 'i18next' {
  interface Texts {
    account: typeof account;
  }
}
