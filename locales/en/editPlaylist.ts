const editPlaylist = {
  title: 'Edit playlist',
  subtitle: 'Name, address and login',
  securityNotice: 'Enter the password again: it is never shown, not even here.',
  nameRequired: 'Please enter a name',
  minChars: 'At least 3 characters',
  saveChanges: 'Save changes',
  updatedSuccess: '“{{name}}” is saved',
} as const;
export default editPlaylist;

declare module 'i18next' {
  interface Texts {
    editPlaylist: typeof editPlaylist;
  }
}
