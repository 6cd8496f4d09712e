export default {
  fullScreenTitle: 'Você está sem conexão',
  retry: 'Verificar novamente',
  stillOffline: 'Ainda sem conexão',
  emptyStateTitle: 'Sem conexão com a internet',
  emptyStateBody: 'Verifique a rede e tente novamente.',
  emptyStateBodyWithDownloads: 'O que você baixou pode ser assistido sem conexão.',
  viewMyDownloads: 'Ver meus downloads',
};
