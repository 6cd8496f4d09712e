const streamSentrel = {
  conflict: 'Already watching elsewhere',
  activeOn: 'This subscription is in use on {{device}}.',
  warning: 'Watching on both can stop one of them.',
  cancel: 'Cancel',
  watchAnyway: 'Watch anyway',
} as const;
export default streamSentrel;

declare module 'i18next' {
  interface Texts {
    streamSentrel: typeof streamSentrel;
  }
}
