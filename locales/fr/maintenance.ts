export default {
  managePlaylists: 'Gérer la playlist utilisée',
  regenerateCache: 'Récupérer toutes les listes à nouveau',
  regeneratingCache: 'Toutes les listes sont récupérées à nouveau. Vous pouvez continuer à regarder.',
};
