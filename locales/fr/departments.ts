export default {
  directing: 'Réalisation',
  writing: 'Scénario',
  camera: 'Image',
  acting: 'Interprétation',
  production: 'Production',
  editing: 'Montage',
  sound: 'Son',
  art: 'Décors',
  costume: 'Costumes et maquillage',
  default: 'Artiste',
};
