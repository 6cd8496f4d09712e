export default {
  stepOf: 'Etapa {{current}} de {{total}} · {{label}}',
  tvAddPlaylistTitle: 'Adicione sua lista',
  tvAddPlaylistSubtitle: 'Seu provedor lhe deu um link ou um login. Pressione OK em um campo para digitar.',
  tvSectionFormat: 'O que você recebeu?',
  tvTypeM3u: 'Um link (M3U)',
  tvTypeXtream: 'Usuário e senha',
  tvTypeMac: 'Portal (MAC)',
  tvSectionDetails: 'Dados',
  macPortalLimited: 'Os portais mostram menos detalhes de filmes e séries do que outras listas.',
  validateAndContinue: 'Verificar e adicionar',
  skipNoSubscription: 'Mais tarde',
};
