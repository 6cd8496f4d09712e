export default {
  managePlaylists: 'Gerenciar a playlist em uso',
  regenerateCache: 'Atualizar toda a biblioteca',
  regeneratingCache: 'Atualizando sua biblioteca. Você pode continuar assistindo.',
};
