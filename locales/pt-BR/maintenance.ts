export default {
  managePlaylists: 'Gerenciar a playlist em uso',
  regenerateCache: 'Buscar todas as listas de novo',
  regeneratingCache: 'Todas as listas estão sendo buscadas de novo. Você pode continuar assistindo.',
};
