export default {
  title: 'Descubra o Korvello',
  triedLabel: 'Recursos que você testou',
  progress: '{{done}} de {{total}}',
  newBadge: 'Novo',
  tried: 'Testado',
  actionSet: 'Ajustar',
  actionCreate: 'Criar',
  actionSee: 'Ver',
  actionTry: 'Testar',
  area: {
    sources: 'Conta e playlists',
    discover: 'Encontre o que assistir',
    watch: 'Filmes e séries',
    live: 'TV ao vivo',
    player: 'Player',
    alerts: 'Esporte e alertas',
  },
};
