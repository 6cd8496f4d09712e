export default {
  nav: {
    search: 'Buscar',
    live: 'TV ao vivo',
    agenda: 'Agenda',
    settings: 'Configurações',
  },
  settings: {
    playlist: {
      refreshNow: 'Atualizar agora',
      test: 'Testar',
      testFail: 'A lista não funciona no momento',
      testOk: 'A lista funciona',
      testSub: 'Perguntar ao provedor se ela funciona',
      testing: 'Testando a lista…',
      use: 'Assistir a esta',
    },
  },
};
