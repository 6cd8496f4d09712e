export default {
  nav: {
    search: 'Buscar',
    live: 'TV en directo',
    agenda: 'Agenda',
    settings: 'Ajustes',
  },
  settings: {
    playlist: {
      refreshNow: 'Actualizar ahora',
      test: 'Probar',
      testFail: 'La lista no funciona en este momento',
      testOk: 'La lista funciona',
      testSub: 'Preguntar al proveedor si funciona',
      testing: 'Probando la lista…',
      use: 'Ver esta',
    },
  },
};
