export default {
  directing: 'Dirección',
  writing: 'Guion',
  camera: 'Fotografía',
};
