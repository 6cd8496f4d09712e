export default {
  bulletLiveTv: 'Televisão em direto',
  bulletLiveTvSub: 'Os seus canais, com o guia',
  bulletMonitoring: 'De olho no seu fornecedor',
  bulletMonitoringSub: 'Saiba quando falha e quando volta',
  bulletReco: 'Recomendações',
  bulletRecoSub: 'Filmes e séries ao seu gosto',
  bulletSports: 'As suas equipas',
  bulletSportsSub: 'Cada jogo, com o canal',
};
