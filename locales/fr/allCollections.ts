export default {
  collections: 'Collections',
  all: 'Toutes',
  tags: 'Tags',
  noCollectionsFound: 'Aucune collection trouvée',
  tryAnotherFilter: 'Essayez un autre filtre.',
  viewAll: 'Tout voir',
  unavailable: 'Cette collection ne peut pas être ouverte pour le moment.',
};
