export default {
  directing: 'Realização',
  writing: 'Argumento',
  camera: 'Fotografia',
};
