export default {
  fullScreenTitle: 'No tienes conexión',
  retry: 'Comprobar de nuevo',
  stillOffline: 'Sigue sin haber conexión',
  emptyStateTitle: 'Sin conexión a Internet',
  emptyStateBody: 'Comprueba la red e inténtalo de nuevo.',
  emptyStateBodyWithDownloads: 'Lo que has descargado se puede ver sin conexión.',
  viewMyDownloads: 'Ver mis descargas',
};
