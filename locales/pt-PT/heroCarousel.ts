export default {
  trending: 'Tendência',
  play: 'Reproduzir',
  info: 'Detalhes',
  moreInfo: 'Mais informações',
  perEpisode: '~{{min}} min/ep',
};
