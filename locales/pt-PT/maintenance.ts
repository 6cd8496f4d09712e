export default {
  managePlaylists: 'Gerir a playlist em uso',
  regenerateCache: 'Atualizar toda a biblioteca',
  regeneratingCache: 'A atualizar a sua biblioteca. Pode continuar a ver.',
};
