export default {
  exit: {
    title: 'Porque nos deixa?',
    body: 'A sua resposta ajuda-nos a melhorar. Ainda nada foi eliminado.',
    messageHint: 'Mais alguma coisa? (opcional)',
    skip: 'Saltar',
    continue: 'Continuar',
  },
  reason: {
    playlist_not_working: 'A minha playlist não funciona',
    add_failed: 'Não consegui adicionar a minha playlist',
    missing_feature: 'Falta uma função',
    bugs_slow: 'Erros ou lentidão',
    other_app: 'Uso outra aplicação',
    no_subscription: 'Já não tenho fornecedor',
    other: 'Outro motivo',
  },
};
