export default {
  tvCountry: 'País dos seus canais de TV',
  searchCountry: 'Procurar um país',
};
