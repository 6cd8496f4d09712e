export default {
  nav: {
    search: 'Buscar',
    live: 'TV en directo',
    agenda: 'Agenda',
    settings: 'Ajustes',
  },
};
