/**
 * Groups its texts by area: the navigation, then the playlist settings, where a test has one text
 * each for running, passed and failed.
 */
export default {
  nav: {
    search: 'Pesquisar',
    live: 'TV em direto',
    agenda: 'Agenda',
    settings: 'Definições',
  },
  settings: {
    playlist: {
      refreshNow: 'Atualizar agora',
      test: 'Testar',
      testFail: 'A lista não funciona de momento',
      testOk: 'A lista funciona',
      testSub: 'Perguntar ao fornecedor se funciona',
      testing: 'A testar a lista…',
      use: 'Ver esta',
    },
  },
};
