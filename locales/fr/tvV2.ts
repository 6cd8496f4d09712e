export default {
  nav: {
    search: 'Recherche',
    live: 'En direct',
    agenda: 'Agenda',
    settings: 'Réglages',
  },
};
