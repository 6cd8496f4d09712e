export default {
  fullScreenTitle: 'No tienes conexión',
  retry: 'Comprobar de nuevo',
  stillOffline: 'Sigue sin haber conexión',
};
