export default {
  trending: 'Tendance',
  info: 'Infos',
  moreInfo: 'Plus d’infos',
  perEpisode: '~{{min}} min/ép',
};
