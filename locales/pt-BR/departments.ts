export default {
  directing: 'Direção',
  writing: 'Roteiro',
  camera: 'Fotografia',
  acting: 'Atuação',
  production: 'Produção',
  editing: 'Edição',
  sound: 'Som',
  art: 'Arte',
  costume: 'Figurino e maquiagem',
  default: 'Artista',
};
