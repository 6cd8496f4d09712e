export default {
  trending: 'Tendência',
  info: 'Detalhes',
  moreInfo: 'Mais informações',
  perEpisode: '~{{min}} min/ep',
};
