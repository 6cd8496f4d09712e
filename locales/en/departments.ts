const departments = {
  directing: 'Directing',
  writing: 'Writing',
  camera: 'Camera',
} as const;
export default departments;

declare module 'i18next' {
  interface Texts {
    departments: typeof departments;
  }
}
