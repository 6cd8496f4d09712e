export default {
  stepOf: 'Passo {{current}} de {{total}} · {{label}}',
  tvAddPlaylistTitle: 'Adicione a sua lista',
  tvAddPlaylistSubtitle:
    'O seu fornecedor deu-lhe uma ligação ou dados de acesso. Prima OK num campo para escrever.',
  tvSectionFormat: 'O que recebeu?',
  tvTypeM3u: 'Uma ligação (M3U)',
  tvTypeXtream: 'Utilizador e palavra-passe',
  tvTypeMac: 'Portal (MAC)',
  tvSectionDetails: 'Dados',
  macPortalLimited: 'Os portais mostram menos detalhes de filmes e séries do que outras listas.',
  validateAndContinue: 'Verificar e adicionar',
  skipNoSubscription: 'Mais tarde',
  followTitle: 'Quem apoia?',
  followSubtitle: 'Siga clubes, competições e jogadores. Encontramos o canal de cada jogo.',
  followContinueWithout: 'Continuar sem seguir',
  skip: 'Saltar',
  finish: 'Concluir',
};
