export default {
  subscriptionExpired: 'Assinatura expirada',
  expiresIn: 'Expira em {{time}}',
  server: 'Servidor: {{location}}',
  channelHealth: 'Status dos canais',
  channelHealthSubtitle: 'Descubra quais canais funcionam',
  dataRefreshed: 'Dados atualizados',
  loadingData: 'Carregando…',
  loadingError: 'Não foi possível carregar os detalhes',
  retry: 'Tentar novamente',
};
