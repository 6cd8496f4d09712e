export default {
  directing: 'Dirección',
  writing: 'Guion',
  camera: 'Fotografía',
  acting: 'Interpretación',
  production: 'Producción',
  editing: 'Montaje',
  sound: 'Sonido',
  art: 'Arte',
  costume: 'Vestuario y maquillaje',
  default: 'Artista',
};
