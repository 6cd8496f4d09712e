export { openAllCollections, openCollection, openCollectionLink } from './open_collection.tsx';
export { CollectionBackdrop } from './screens/collection_artwork.tsx';
export { useMatchRecommendation } from './use_collection_items.ts';
