export default {
  movies: 'Films',
  series: 'Séries',
  artist: 'Artiste',
  changeFailed: 'La modification n’a pas pu être enregistrée. Réessayez.',
};
