export default {
  title: 'Mis playlists',
  options: 'Editar o eliminar «{{name}}»',
  switching: 'Cambiando…',
  statusOnline: 'En línea',
  statusOffline: 'No responde',
  statusDegraded: 'Inestable',
  statusPending: 'Comprobando',
  statusMaintenance: 'Mantenimiento',
  playlistsAvailable_one: '{{count}} playlist',
  playlistsAvailable_other: '{{count}} playlists',
};
