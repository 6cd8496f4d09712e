export default {
  tvCountry: 'Pays de vos chaînes TV',
  searchCountry: 'Rechercher un pays',
};
