export default {
  exit: {
    title: 'Por que você está saindo?',
    body: 'Sua resposta nos ajuda a melhorar. Nada foi excluído ainda.',
    messageHint: 'Algo mais? (opcional)',
    skip: 'Pular',
    continue: 'Continuar',
  },
  reason: {
    playlist_not_working: 'Minha playlist não funciona',
    add_failed: 'Não consegui adicionar minha playlist',
    missing_feature: 'Falta um recurso',
    bugs_slow: 'Erros ou lentidão',
    other_app: 'Uso outro aplicativo',
    no_subscription: 'Não tenho mais fornecedor',
    other: 'Outro motivo',
  },
};
