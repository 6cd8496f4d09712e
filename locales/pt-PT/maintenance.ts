export default {
  managePlaylists: 'Gerir a lista em uso',
  regenerateCache: 'Obter todas as listas de novo',
  regeneratingCache: 'Todas as listas estão a ser obtidas de novo. Pode continuar a ver.',
};
