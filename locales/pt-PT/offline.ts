export default {
  fullScreenTitle: 'Está sem ligação',
  retry: 'Verificar novamente',
  stillOffline: 'Ainda sem ligação',
};
