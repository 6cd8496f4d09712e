export default {
  title: 'Notifications',
  unreadCount_one: '{{count}} non lue',
  unreadCount_other: '{{count}} non lues',
  allRead: 'Vous êtes à jour',
  markAllRead: 'Tout marquer lu',
  errorLoading: 'Vos notifications n’ont pas pu être chargées.',
  retry: 'Réessayer',
  empty: 'Aucune notification',
};
