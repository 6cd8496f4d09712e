export { openAllCollections, openCollection, openCollectionLink } from './open_collection.tsx';
