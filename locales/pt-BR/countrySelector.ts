export default {
  tvCountry: 'País dos canais',
  searchCountry: 'Buscar um país',
  nothingFound: 'Nenhum país com esse nome',
};
