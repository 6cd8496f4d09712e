export default {
  playlistExpired: 'A assinatura de “{{name}}” venceu',
  playlistExpiredHint: 'Renove com seu provedor ou escolha outra playlist nas configurações.',
  switchFailed: 'Há um problema com a playlist',
  matchStarting: '{{teams}} começa em {{min}} min',
  matchStartingNow: '{{teams}} está começando',
  matchOnChannel: 'Em {{channel}}',
};
