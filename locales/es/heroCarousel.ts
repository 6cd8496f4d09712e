export default {
  trending: 'Tendencia',
  info: 'Info',
  moreInfo: 'Más información',
  perEpisode: '~{{min}} min/ep',
};
