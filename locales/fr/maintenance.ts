export default {
  managePlaylists: 'Gérer la playlist utilisée',
  regenerateCache: 'Actualiser tout le catalogue',
  regeneratingCache: 'Actualisation de votre catalogue. Vous pouvez continuer à regarder.',
};
