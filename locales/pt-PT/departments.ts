export default {
  directing: 'Realização',
  writing: 'Argumento',
  camera: 'Fotografia',
  acting: 'Representação',
  production: 'Produção',
  editing: 'Montagem',
  sound: 'Som',
  art: 'Arte',
  costume: 'Guarda-roupa e caracterização',
  default: 'Artista',
};
