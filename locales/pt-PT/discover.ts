export default {
  title: 'Descobrir o Korvello',
  triedLabel: 'Funcionalidades experimentadas',
  progress: '{{done}} de {{total}}',
  newBadge: 'Novo',
  tried: 'Experimentado',
  actionSet: 'Definir',
  actionCreate: 'Criar',
  actionSee: 'Ver',
  actionTry: 'Experimentar',
  area: {
    sources: 'Conta e playlists',
    discover: 'Encontrar o que ver',
    watch: 'Filmes e séries',
    live: 'TV em direto',
    player: 'Leitor',
    alerts: 'Desporto e alertas',
  },
};
