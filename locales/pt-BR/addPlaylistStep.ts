export default {
  bulletLiveTv: 'TV ao vivo',
  bulletLiveTvSub: 'Seus canais, com o guia',
  bulletMonitoring: 'De olho no seu provedor',
  bulletMonitoringSub: 'Saiba quando ele cai e quando volta',
  bulletReco: 'Recomendações',
  bulletRecoSub: 'Filmes e séries do seu gosto',
  bulletSports: 'Seus times',
  bulletSportsSub: 'Cada jogo, com o canal',
};
