export { openAllCollections, openCollection, openCollectionLink } from './open_collection.tsx';
export { CollectionBackdrop } from './screens/collection_artwork.tsx';
