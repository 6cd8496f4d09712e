export default {
  directing: 'Direção',
  writing: 'Roteiro',
  camera: 'Fotografia',
};
