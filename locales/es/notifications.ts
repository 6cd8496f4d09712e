export default {
  title: 'Notificaciones',
  unreadCount_one: '{{count}} sin leer',
  unreadCount_other: '{{count}} sin leer',
  allRead: 'Estás al día',
  markAllRead: 'Marcar leídas',
  errorLoading: 'No se han podido cargar tus notificaciones.',
  retry: 'Reintentar',
  empty: 'Aún no hay notificaciones',
};
