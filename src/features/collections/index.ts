export { openAllCollections, openCollection, openCollectionLink } from './open_collection.tsx';
export { CollectionBackdrop } from './screens/collection_artwork.tsx';
export { DimmablePoster, type FilmPressProps, NumberedFilmCard } from './screens/film_cards.tsx';
export { useMatchRecommendation } from './use_collection_items.ts';
