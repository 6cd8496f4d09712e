export default {
  tryAgain: 'Reintentar',
  unexpected: 'Algo ha salido mal',
};
