export default {
  fullScreenTitle: 'Está sem ligação',
  retry: 'Verificar novamente',
  stillOffline: 'Ainda sem ligação',
  emptyStateTitle: 'Sem ligação à Internet',
  emptyStateBody: 'Verifique a rede e tente novamente.',
  emptyStateBodyWithDownloads: 'O que transferiu pode ser visto sem ligação.',
  viewMyDownloads: 'Ver as minhas transferências',
};
