export default {
  title: 'Minhas playlists',
  options: 'Editar ou excluir “{{name}}”',
  switching: 'Mudando…',
  statusOnline: 'Online',
  statusOffline: 'Offline',
  statusDegraded: 'Instável',
  statusPending: 'Em verificação',
  statusMaintenance: 'Manutenção',
  playlistsAvailable_one: '{{count}} playlist',
  playlistsAvailable_other: '{{count}} playlists',
};
