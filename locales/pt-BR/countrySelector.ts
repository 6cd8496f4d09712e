export default {
  tvCountry: 'País dos seus canais de TV',
  searchCountry: 'Buscar um país',
};
