export default {
  nav: {
    search: 'Buscar',
    live: 'TV ao vivo',
    agenda: 'Agenda',
    settings: 'Configurações',
  },
};
