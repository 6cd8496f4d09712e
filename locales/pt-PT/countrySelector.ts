export default {
  tvCountry: 'País dos seus canais de TV',
  searchCountry: 'Pesquisar um país',
};
