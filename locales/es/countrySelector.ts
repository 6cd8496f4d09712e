export default {
  tvCountry: 'País de tus canales de TV',
  searchCountry: 'Buscar un país',
};
