export default {
  playlistExpired: 'Tu suscripción de «{{name}}» ha terminado',
  playlistExpiredHint: 'Renuévala con tu proveedor o elige otra lista en los ajustes.',
  switchFailed: 'Hay un problema con la lista',
  matchStarting: '{{teams}} empieza en {{min}} min',
  matchStartingNow: '{{teams}} empieza ya',
  matchOnChannel: 'En {{channel}}',
};
