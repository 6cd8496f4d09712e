export default {
  tryAgain: 'Tentar novamente',
  unexpected: 'Algo correu mal',
};
