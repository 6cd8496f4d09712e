export default {
  trending: 'Em alta',
  info: 'Detalhes',
  moreInfo: 'Mais informações',
  perEpisode: '~{{min}} min/ep',
};
