export default {
  directing: 'Réalisation',
  writing: 'Scénario',
  camera: 'Image',
};
