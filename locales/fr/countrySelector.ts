export default {
  tvCountry: 'Pays des chaînes',
  searchCountry: 'Rechercher un pays',
  nothingFound: 'Aucun pays de ce nom',
};
