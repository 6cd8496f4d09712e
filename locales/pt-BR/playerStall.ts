export default {
  title: 'A reprodução parou',
  message: 'A transmissão não envia mais nada. Tente novamente ou volte mais tarde.',
  close: 'Fechar',
  retry: 'Tentar novamente',
};
