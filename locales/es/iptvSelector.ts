export default {
  title: 'Mis listas',
  options: 'Editar o eliminar «{{name}}»',
  switching: 'Cambiando…',
  statusOnline: 'En línea',
  statusOffline: 'Sin conexión',
  statusDegraded: 'Inestable',
  statusPending: 'Comprobando',
  statusMaintenance: 'Mantenimiento',
  playlistsAvailable_one: '{{count}} lista',
  playlistsAvailable_other: '{{count}} listas',
};
