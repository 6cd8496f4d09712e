/**
 * Announces playlist trouble and matches about to start. Names in double braces are slots for
 * values, so they stay untranslated.
 */
export default {
  playlistExpired: 'A sua subscrição de “{{name}}” terminou',
  playlistExpiredHint: 'Renove-a com o seu fornecedor ou escolha outra playlist nas definições.',
  switchFailed: 'Há um problema com a playlist',
  matchStarting: '{{teams}} começa daqui a {{min}} min',
  matchStartingNow: '{{teams}} está a começar',
  matchOnChannel: 'Em {{channel}}',
};
