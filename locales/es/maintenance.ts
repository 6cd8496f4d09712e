export default {
  managePlaylists: 'Gestionar la playlist en uso',
  regenerateCache: 'Volver a cargar todo',
  regeneratingCache: 'Se está cargando todo de nuevo. Puedes seguir viendo la tele.',
};
