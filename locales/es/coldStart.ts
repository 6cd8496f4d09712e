export default {
  finalize: 'Ya casi está',
  library: 'Abriendo tu catálogo',
  personalData: 'Buscando dónde lo dejaste',
  playlists: 'Cargando tus playlists',
  profile: 'Cargando tu perfil',
  session: 'Nos alegra verte',
  token: 'Conectando',
};
