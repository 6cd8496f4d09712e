const departments = {
  directing: 'Directing',
  writing: 'Writing',
  camera: 'Camera',
  acting: 'Acting',
  production: 'Production',
  editing: 'Editing',
  sound: 'Sound',
  art: 'Art',
  costume: 'Costume and make-up',
  default: 'Artist',
} as const;
export default departments;

declare module 'i18next' {
  interface Texts {
    departments: typeof departments;
  }
}
