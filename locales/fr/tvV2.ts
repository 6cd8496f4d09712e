export default {
  nav: {
    search: 'Recherche',
    live: 'En direct',
    agenda: 'Agenda',
    settings: 'Réglages',
  },
  settings: {
    playlist: {
      refreshNow: 'Actualiser maintenant',
      test: 'Tester',
      testFail: 'La playlist ne fonctionne pas pour le moment',
      testOk: 'La playlist fonctionne',
      testSub: 'Demander au fournisseur si elle fonctionne',
      testing: 'Test de la playlist…',
      use: 'Regarder celle-ci',
    },
  },
};
