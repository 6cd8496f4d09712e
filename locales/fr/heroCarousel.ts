export default {
  trending: 'Tendance',
  play: 'Lecture',
  info: 'Infos',
  moreInfo: 'Plus d’infos',
  perEpisode: '~{{min}} min/ép',
};
