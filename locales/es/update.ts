export default {
  availableTitle: 'Hay una versión nueva',
  firetvHint: 'Abre la aplicación Downloader en este dispositivo e introduce el código {{code}}.',
  requiredBody:
    'Esta versión ya no funciona con nuestros servicios. Actualiza Korvello para seguir usándolo.',
  requiredTitle: 'Toca actualizar',
  updateNow: 'Actualizar',
};
