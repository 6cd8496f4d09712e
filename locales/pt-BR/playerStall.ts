export default {
  title: 'A reprodução parou',
  message: 'O provedor não envia mais nada. Tente novamente ou volte mais tarde.',
  close: 'Fechar',
  retry: 'Tentar novamente',
  diagnosing: 'Procurando a causa…',
  keepsTrying: 'O player continua tentando.',
  cause: {
    deadStream: 'O canal não está enviando nada no momento.',
    forbidden:
      'O provedor recusa esta versão. Sua assinatura pode ter vencido ou estar em uso em outro lugar.',
    inUse: 'Sua assinatura está em uso em outro dispositivo.',
    notFound: 'O provedor não tem mais esta versão.',
    providerBusy: 'O provedor está sobrecarregado.',
    serverError: 'O servidor do provedor está com um problema.',
    unreachable: 'Não é possível acessar o provedor. Verifique sua conexão.',
    webPage: 'O provedor envia uma página da web no lugar deste canal.',
  },
};
