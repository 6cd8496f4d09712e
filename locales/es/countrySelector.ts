export default {
  tvCountry: 'País de los canales',
  searchCountry: 'Buscar un país',
  nothingFound: 'Ningún país con ese nombre',
};
