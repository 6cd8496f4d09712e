const common = {
  cancel: 'Cancel',
  close: 'Close',
  esc: 'Esc',
  toCancel: 'to cancel',
} as const;
export default common;

declare module 'i18next' {
  interface Texts {
    common: typeof common;
  }
}
