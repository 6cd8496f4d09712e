const update = {
  availableTitle: 'A new version is here',
  firetvHint: 'Open the Downloader app on this device and enter the code {{code}}.',
  requiredBody: 'This version no longer works with our services. Update Korvello to go on watching.',
  requiredTitle: 'Time for an update',
  updateNow: 'Update',
} as const;
export default update;

declare module 'i18next' {
  interface Texts {
    update: typeof update;
  }
}
