export default {
  managePlaylists: 'Gestionar la lista en uso',
  regenerateCache: 'Traer de nuevo todas las listas',
  regeneratingCache: 'Se están trayendo de nuevo todas las listas. Puedes seguir viendo.',
};
