export default {
  bulletLiveTv: 'Televisión en directo',
  bulletLiveTvSub: 'Tus canales, con su guía',
  bulletMonitoring: 'Tu proveedor, vigilado',
  bulletMonitoringSub: 'Entérate de cuándo falla y cuándo vuelve',
  bulletReco: 'Recomendaciones',
  bulletRecoSub: 'Películas y series a tu gusto',
  bulletSports: 'Tus equipos',
  bulletSportsSub: 'Cada partido, con su canal',
};
