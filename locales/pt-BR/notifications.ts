export default {
  title: 'Notificações',
  unreadCount_one: '{{count}} não lida',
  unreadCount_other: '{{count}} não lidas',
  allRead: 'Você está em dia',
  markAllRead: 'Marcar como lidas',
  errorLoading: 'Não foi possível carregar as notificações.',
  retry: 'Tentar novamente',
  empty: 'Nenhuma notificação ainda',
};
