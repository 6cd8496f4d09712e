const allCollections = {
  collections: 'Collections',
  all: 'All',
  tags: 'Tags',
  noCollectionsFound: 'No collections found',
  tryAnotherFilter: 'Try another filter.',
  viewAll: 'View all',
  unavailable: 'This collection cannot be opened right now.',
} as const;
export default allCollections;

declare module 'i18next' {
  interface Texts {
    allCollections: typeof allCollections;
  }
}
