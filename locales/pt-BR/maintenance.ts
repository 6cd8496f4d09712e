export default {
  managePlaylists: 'Gerenciar a playlist em uso',
  regenerateCache: 'Atualizar todo o catálogo',
  regeneratingCache: 'Atualizando seu catálogo. Você pode continuar assistindo.',
};
