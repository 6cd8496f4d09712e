export default {
  portuguese: {
    title: 'Agora em português',
    body: 'O Korvello fala português do Brasil e de Portugal.',
  },
  pairTv: {
    title: 'Conectar uma TV',
    body: 'Entre na TV com um código, sem digitar a senha.',
  },
  profiles: {
    title: 'Perfis',
    body: 'Cada pessoa com seus favoritos e histórico.',
  },
  sync: {
    title: 'Tudo sincronizado',
    body: 'Favoritos e progresso em todos os dispositivos.',
  },
  multiPlaylist: {
    title: 'Várias playlists',
    body: 'Adicione todos os provedores e alterne entre eles.',
  },
  moodRoulette: {
    title: 'Roleta do humor',
    body: 'Diga como se sente e receba uma sugestão.',
  },
  communityTrending: {
    title: 'Em alta',
    body: 'Os títulos mais assistidos do momento.',
  },
  actorPages: {
    title: 'Páginas de atores',
    body: 'Toque no nome de um ator para ver os filmes dele na sua playlist.',
  },
  groupedVersions: {
    title: 'Todas as versões juntas',
    body: 'Qualidades e idiomas em um só pôster.',
  },
  hiddenCategories: {
    title: 'Ocultar categorias',
    body: 'Mantenha só as categorias a que você assiste.',
  },
  autoplayNext: {
    title: 'Próximo episódio',
    body: 'O próximo episódio começa sozinho.',
  },
  skipIntro: {
    title: 'Pular a abertura',
    body: 'Pule resumos e aberturas com um toque.',
  },
  resume: {
    title: 'Continue de onde parou',
    body: 'O que você começou espera na tela inicial.',
  },
  xray: {
    title: 'X-Ray',
    body: 'Veja o elenco sem sair do filme.',
  },
  liveQuality: {
    title: 'Qualidade ao vivo',
    body: 'Escolha a qualidade em que os canais começam.',
  },
  liveGrouped: {
    title: 'Canais organizados',
    body: 'Cada canal aparece uma vez, com todas as qualidades.',
  },
  liveRecents: {
    title: 'Canais recentes',
    body: 'Volte direto ao que assistiu por último.',
  },
  replay: {
    title: 'Replays',
    body: 'Assista pelo guia a um programa que perdeu.',
  },
  tvHome: {
    title: 'Canais na tela inicial',
    body: 'Seus canais a um toque.',
  },
  tvLongPress: {
    title: 'Segure OK para mais',
    body: 'Segure OK em um canal para ver as opções.',
  },
  onlineSubtitles: {
    title: 'Legendas online',
    body: 'Encontre legendas no seu idioma enquanto assiste.',
  },
  gestures: {
    title: 'Gestos do player',
    body: 'Toque duplo para avançar, deslize para o volume.',
  },
  pipBackground: {
    title: 'Continue ouvindo',
    body: 'A reprodução continua enquanto você usa outro app.',
  },
  keyboardShortcuts: {
    title: 'Atalhos de teclado',
    body: 'Controle o player pelo teclado.',
  },
  downloads: {
    title: 'Downloads',
    body: 'Leve filmes e episódios, sem internet.',
  },
  matchSheet: {
    title: 'Ficha do jogo',
    body: 'Escalações, placar e o canal que transmite.',
  },
  notifications: {
    title: 'Notificações',
    body: 'Saiba quando um jogo começa ou um título chega.',
  },
  monitoring: {
    title: 'Status do provedor',
    body: 'Veja se o seu provedor é confiável e rápido.',
  },
  expiryAlert: {
    title: 'Aviso de vencimento',
    body: 'Veja a tempo quando a assinatura termina.',
  },
};
