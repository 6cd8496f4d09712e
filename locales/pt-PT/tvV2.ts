export default {
  nav: {
    search: 'Pesquisar',
    live: 'TV em direto',
    agenda: 'Agenda',
    settings: 'Definições',
  },
};
