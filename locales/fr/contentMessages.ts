export default {
  movies: 'Films',
  series: 'Séries',
  totalChannels_one: '{{count}} chaîne',
  totalChannels_other: '{{count}} chaînes',
  longPressToFavorite: 'Appuyez longuement sur une chaîne pour l’ajouter à vos favoris.',
  unknownTitle: 'Titre inconnu',
  unknownActor: 'Acteur inconnu',
  nextEpisodeUpper: 'À SUIVRE',
};
