export default {
  title: 'Notificações',
  unreadCount_one: '{{count}} por ler',
  unreadCount_other: '{{count}} por ler',
  allRead: 'Está tudo lido',
  markAllRead: 'Marcar como lidas',
  errorLoading: 'Não foi possível carregar as notificações.',
  retry: 'Tentar novamente',
  empty: 'Ainda sem notificações',
};
