export default {
  tryAgain: 'Tentar novamente',
  unexpected: 'Algo deu errado',
};
