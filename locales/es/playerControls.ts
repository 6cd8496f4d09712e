export default {
  cancel: 'Cancelar',
  play: 'Reproducir',
  pause: 'Pausa',
  close: 'Cerrar el reproductor',
  back: 'Atrás',
  playbackError: 'No se puede reproducir en este momento.',
  aspectFit: 'Imagen completa',
  aspectCover: 'Pantalla completa',
  smallWindow: 'Ventana pequeña',
  goLive: 'Volver al directo',
  introSlow: 'Está tardando más de lo habitual…',
  introStartLighter: 'Empezar en {{target}}',
};
