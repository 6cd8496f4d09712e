export default {
  tvCountry: 'País dos canais',
  searchCountry: 'Procurar um país',
  nothingFound: 'Nenhum país com esse nome',
};
