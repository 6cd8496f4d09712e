export default {
  managePlaylists: 'Gerir a playlist em uso',
  regenerateCache: 'Atualizar todo o catálogo',
  regeneratingCache: 'A atualizar o seu catálogo. Pode continuar a ver.',
};
