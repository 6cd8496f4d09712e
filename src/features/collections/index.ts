export { openAllCollections, openCollection, openCollectionLink } from './open_collection.tsx';
export { useMatchRecommendation } from './use_collection_items.ts';
