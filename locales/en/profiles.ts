/**
 * Supplies the English texts for choosing and managing profiles. Actions come with their own
 * title, success and failure texts where they need them; manageError is the general failure for
 * changes to a profile. Deletion has several outcomes to tell apart: deleted here,
 * deletedElsewhere for another device, and cannotDeleteMain for the main profile. The confirmation
 * needs name, since it says whose favourites and history will be lost.
 */
const profiles = {
  switchProfile: 'Switch profile',
  whoIsWatching: 'Who is watching?',
  loadError: 'The profiles could not be loaded',
  unableToLoad: 'Unable to load the profiles',
  retry: 'Try again',
  addProfile: 'Add profile',
  editNamed: 'Edit {{name}}',
  profileName: 'Profile name',
  profileNameHint: 'For example: Alex',
  chooseAvatar: 'Choose an avatar',
  manageHint: 'Hold OK on a profile to rename or delete it',
  addProfileTitle: 'New profile',
  addProfileCreate: 'Create',
  addProfileHint: 'Name',
  addProfileSuccess: 'Profile created',
  addProfileError: 'The profile could not be created',
  rename: 'Rename',
  renameTitle: 'Rename profile',
  renamed: 'Profile renamed',
  changeAvatar: 'Change avatar',
  avatarUpdated: 'Avatar changed',
  delete: 'Delete',
  deleted: 'Profile deleted',
  deletedElsewhere: 'This profile was deleted on another device',
  cannotDeleteMain: 'The main profile cannot be deleted',
  deleteConfirmTitle: 'Delete this profile?',
  deleteConfirmMessage: 'The favourites and history of {{name}} will be lost.',
  manageError: 'The profile could not be changed',
  skipAll: 'Skip all',
} as const;
export default profiles;

declare module 'i18next' {
  interface Texts {
    profiles: typeof profiles;
  }
}
