export default {
  title: 'Minhas listas',
  options: 'Editar ou excluir “{{name}}”',
  switching: 'Mudando…',
  statusOnline: 'Online',
  statusOffline: 'Offline',
  statusDegraded: 'Instável',
  statusPending: 'Em verificação',
  statusMaintenance: 'Manutenção',
  playlistsAvailable_one: '{{count}} lista',
  playlistsAvailable_other: '{{count}} listas',
};
