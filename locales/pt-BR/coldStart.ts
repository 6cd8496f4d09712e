export default {
  finalize: 'Quase pronto',
  library: 'Abrindo seu catálogo',
  personalData: 'Encontrando onde você parou',
  playlists: 'Carregando suas playlists',
  profile: 'Carregando seu perfil',
  session: 'Que bom ver você',
  token: 'Conectando',
};
