const playerControls = {
  cancel: 'Cancel',
} as const;
export default playerControls;

declare module 'i18next' {
  interface Texts {
    playerControls: typeof playerControls;
  }
}
