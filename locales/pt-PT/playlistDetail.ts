export default {
  subscriptionExpired: 'Subscrição expirada',
  expiresIn: 'Expira em {{time}}',
  server: 'Servidor: {{location}}',
  channelHealth: 'Estado dos canais',
  channelHealthSubtitle: 'Descubra que canais funcionam',
  dataRefreshed: 'Dados atualizados',
  loadingData: 'A carregar…',
  loadingError: 'Não foi possível carregar os detalhes',
  retry: 'Tentar novamente',
};
