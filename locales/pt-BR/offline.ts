export default {
  fullScreenTitle: 'Você está sem conexão',
  retry: 'Verificar novamente',
  stillOffline: 'Ainda sem conexão',
};
