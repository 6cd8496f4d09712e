export default {
  playlistExpired: 'Tu suscripción de «{{name}}» ha terminado',
  playlistExpiredHint: 'Renuévala con tu proveedor o elige otra playlist en los ajustes.',
  switchFailed: 'Hay un problema con la playlist',
  matchStarting: '{{teams}} empieza en {{min}} min',
  matchStartingNow: '{{teams}} empieza ya',
  matchOnChannel: 'En {{channel}}',
};
