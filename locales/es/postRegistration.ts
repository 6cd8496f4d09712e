export default {
  stepOf: 'Paso {{current}} de {{total}} · {{label}}',
  tvAddPlaylistTitle: 'Añade tu lista',
  tvAddPlaylistSubtitle:
    'Tu proveedor te dio un enlace o unos datos de acceso. Pulsa OK en un campo para escribir.',
  tvSectionFormat: '¿Qué has recibido?',
  tvTypeM3u: 'Un enlace (M3U)',
  tvTypeXtream: 'Usuario y contraseña',
  tvTypeMac: 'Portal (MAC)',
  tvSectionDetails: 'Datos',
  macPortalLimited: 'Los portales muestran menos datos de películas y series que otras listas.',
  validateAndContinue: 'Comprobar y añadir',
  skipNoSubscription: 'Más tarde',
  followTitle: '¿A quién apoyas?',
  followSubtitle: 'Sigue clubes, competiciones y jugadores. Buscamos el canal de cada partido.',
  followContinueWithout: 'Continuar sin seguir',
  skip: 'Omitir',
  finish: 'Terminar',
};
