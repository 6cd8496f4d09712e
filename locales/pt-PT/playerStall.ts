export default {
  title: 'A reprodução parou',
  message: 'O fornecedor deixou de enviar dados. Tente novamente ou volte mais tarde.',
  close: 'Fechar',
  retry: 'Tentar novamente',
  diagnosing: 'A procurar a causa…',
  keepsTrying: 'O leitor continua a tentar.',
  cause: {
    deadStream: 'De momento o canal não envia nada.',
    forbidden:
      'O fornecedor recusa esta versão. A sua subscrição pode ter terminado ou estar a ser usada noutro lugar.',
    inUse: 'A sua subscrição está a ser usada noutro dispositivo.',
    notFound: 'O fornecedor já não tem esta versão.',
    providerBusy: 'O fornecedor está sobrecarregado.',
    serverError: 'O servidor do fornecedor tem um problema.',
    unreachable: 'Não é possível contactar o fornecedor. Verifique a sua ligação.',
    webPage: 'O fornecedor envia uma página web em vez deste canal.',
  },
};
