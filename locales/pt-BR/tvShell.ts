export default {
  playlistExpired: '“{{name}}” venceu',
  playlistExpiredHint: 'Renove com seu provedor ou escolha outra playlist nas configurações.',
  switchFailed: 'Há um problema com a playlist',
};
