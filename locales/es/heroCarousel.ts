export default {
  trending: 'Tendencia',
  play: 'Reproducir',
  info: 'Info',
  moreInfo: 'Más información',
  perEpisode: '~{{min}} min/ep',
};
