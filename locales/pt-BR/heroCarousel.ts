export default {
  trending: 'Em alta',
  play: 'Assistir',
  info: 'Detalhes',
  moreInfo: 'Mais informações',
  perEpisode: '~{{min}} min/ep',
};
