export default {
  portuguese: {
    title: 'Agora em português',
    body: 'O Korvello fala português do Brasil e de Portugal.',
  },
  pairTv: {
    title: 'Associar uma televisão',
    body: 'Inicie sessão na televisão com um código, sem palavra-passe.',
  },
  profiles: {
    title: 'Perfis',
    body: 'Cada um com os seus favoritos e histórico.',
  },
  sync: {
    title: 'Tudo sincronizado',
    body: 'Favoritos e progresso em todos os dispositivos.',
  },
  multiPlaylist: {
    title: 'Várias playlists',
    body: 'Adicione todos os fornecedores e alterne entre eles.',
  },
  moodRoulette: {
    title: 'Roleta do humor',
    body: 'Diga como se sente e receba uma sugestão.',
  },
  communityTrending: {
    title: 'Tendências',
    body: 'Os títulos mais vistos do momento.',
  },
  actorPages: {
    title: 'Páginas de atores',
    body: 'Toque no nome de um ator para ver os filmes dele na sua playlist.',
  },
  groupedVersions: {
    title: 'Todas as versões juntas',
    body: 'Qualidades e idiomas num só cartaz.',
  },
  hiddenCategories: {
    title: 'Ocultar categorias',
    body: 'Mantenha só as categorias que vê.',
  },
  autoplayNext: {
    title: 'Episódio seguinte',
    body: 'O episódio seguinte começa sozinho.',
  },
  skipIntro: {
    title: 'Saltar o genérico',
    body: 'Salte resumos e genéricos com um toque.',
  },
  resume: {
    title: 'Retomar onde parou',
    body: 'O que começou espera por si no ecrã inicial.',
  },
  xray: {
    title: 'X-Ray',
    body: 'Veja o elenco sem sair do filme.',
  },
  liveQuality: {
    title: 'Qualidade do direto',
    body: 'Escolha a qualidade em que os canais começam.',
  },
  liveGrouped: {
    title: 'Canais organizados',
    body: 'Cada canal aparece uma vez, com todas as qualidades.',
  },
  liveRecents: {
    title: 'Canais recentes',
    body: 'Volte logo ao que viu por último.',
  },
  replay: {
    title: 'Gravações',
    body: 'Veja pelo guia um programa que perdeu.',
  },
  tvHome: {
    title: 'Canais no ecrã inicial',
    body: 'Os seus canais à distância de um toque.',
  },
  tvLongPress: {
    title: 'Mantenha OK para mais',
    body: 'Mantenha OK num canal para ver as opções.',
  },
  onlineSubtitles: {
    title: 'Legendas online',
    body: 'Encontre legendas no seu idioma enquanto vê.',
  },
  gestures: {
    title: 'Gestos do leitor',
    body: 'Toque duplo para avançar, deslize para o volume.',
  },
  pipBackground: {
    title: 'Continue a ouvir',
    body: 'A reprodução continua enquanto usa outra aplicação.',
  },
  keyboardShortcuts: {
    title: 'Atalhos de teclado',
    body: 'Controle o leitor pelo teclado.',
  },
  downloads: {
    title: 'Transferências',
    body: 'Leve filmes e episódios, sem internet.',
  },
  matchSheet: {
    title: 'Ficha de jogo',
    body: 'Equipas, resultado e o canal que transmite.',
  },
  notifications: {
    title: 'Notificações',
    body: 'Saiba quando um jogo começa ou um título chega.',
  },
  monitoring: {
    title: 'Estado do fornecedor',
    body: 'Veja se o seu fornecedor é fiável e rápido.',
  },
  expiryAlert: {
    title: 'Aviso de expiração',
    body: 'Veja a tempo quando a subscrição termina.',
  },
};
