export default {
  title: 'A reprodução parou',
  message: 'A transmissão deixou de enviar dados. Tente novamente ou volte mais tarde.',
  close: 'Fechar',
  retry: 'Tentar novamente',
};
