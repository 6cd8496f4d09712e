export default {
  title: 'As minhas listas',
  options: 'Editar ou eliminar “{{name}}”',
  switching: 'A mudar…',
  statusOnline: 'Online',
  statusOffline: 'Offline',
  statusDegraded: 'Instável',
  statusPending: 'Em verificação',
  statusMaintenance: 'Manutenção',
  playlistsAvailable_one: '{{count}} lista',
  playlistsAvailable_other: '{{count}} listas',
};
