export default {
  bulletLiveTv: 'La TV en direct',
  bulletLiveTvSub: 'Vos chaînes, avec leur guide',
  bulletMonitoring: 'Un œil sur votre fournisseur',
  bulletMonitoringSub: 'Soyez averti des pannes et des retours',
  bulletReco: 'Des recommandations',
  bulletRecoSub: 'Des films et séries à votre goût',
  bulletSports: 'Vos équipes',
  bulletSportsSub: 'Chaque match, avec sa chaîne',
};
