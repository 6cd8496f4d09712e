export default {
  managePlaylists: 'Gerir a playlist em uso',
  regenerateCache: 'Obter todas as listas de novo',
  regeneratingCache: 'Todas as listas estão a ser obtidas de novo. Pode continuar a ver.',
};
