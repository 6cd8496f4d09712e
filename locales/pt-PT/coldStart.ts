export default {
  finalize: 'Quase pronto',
  library: 'A abrir o seu catálogo',
  personalData: 'A encontrar onde ficou',
  playlists: 'A carregar as suas playlists',
  profile: 'A carregar o seu perfil',
  session: 'Olá de novo',
  token: 'A ligar',
};
