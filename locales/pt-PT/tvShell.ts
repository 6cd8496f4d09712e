export default {
  playlistExpired: '“{{name}}” expirou',
  playlistExpiredHint: 'Renove-a com o seu fornecedor ou escolha outra lista nas definições.',
  switchFailed: 'Há um problema com a lista',
};
