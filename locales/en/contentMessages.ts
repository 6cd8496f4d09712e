const contentMessages = {
  movies: 'Films',
  series: 'Series',
  totalChannels_one: '{{count}} channel',
  totalChannels_other: '{{count}} channels',
  longPressToFavorite: 'Hold a channel to add it to your favourites.',
  rightClickToFavorite: 'Right-click a channel to add it to your favourites.',
  unknownTitle: 'Unknown title',
  unknownActor: 'Unknown actor',
  nextEpisodeUpper: 'UP NEXT',
  createProfile: 'New profile',
  editProfile: 'Edit profile',
  create: 'Create',
  save: 'Save',
  delete: 'Delete',
  noAvatarAvailable: 'No avatars available',
  defaultPlaylist: 'Default playlist',
  noPlaylistSelected: 'No playlist selected',
  deleteProfileAction: 'Delete profile',
  deleteProfile: 'Delete this profile?',
  deleteProfileConfirm: 'The favourites and history of {{name}} will be lost.',
  cannotCreateProfile: 'The profile could not be created',
  cannotEditProfile: 'The profile could not be changed',
  cannotDeleteProfile: 'The profile could not be deleted',
  online: 'Online',
  unstable: 'Unstable',
  expired: 'Expired',
  favorite: 'Favourite',
  totalSeasons_one: '{{count}} season',
  totalSeasons_other: '{{count}} seasons',
  totalEpisodes_one: '{{count}} episode',
  totalEpisodes_other: '{{count}} episodes',
  episodeNumber: 'Episode {{num}}',
} as const;
export default contentMessages;

declare module 'i18next' {
  interface Texts {
    contentMessages: typeof contentMessages;
  }
}
