export default {
  title: 'Mes playlists',
  options: 'Modifier ou supprimer « {{name}} »',
  switching: 'Changement en cours…',
  statusOnline: 'En ligne',
  statusOffline: 'Hors ligne',
  statusDegraded: 'Instable',
  statusPending: 'Vérification',
  statusMaintenance: 'Maintenance',
  playlistsAvailable_one: '{{count}} playlist',
  playlistsAvailable_other: '{{count}} playlists',
};
