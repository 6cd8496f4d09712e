export default {
  title: 'As minhas playlists',
  options: 'Editar ou eliminar “{{name}}”',
  switching: 'A mudar…',
  statusOnline: 'Online',
  statusOffline: 'Offline',
  statusDegraded: 'Instável',
  statusPending: 'Em verificação',
  statusMaintenance: 'Manutenção',
  playlistsAvailable_one: '{{count}} playlist',
  playlistsAvailable_other: '{{count}} playlists',
};
