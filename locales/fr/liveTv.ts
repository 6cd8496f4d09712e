export default {
  guideToday: 'Aujourd’hui',
  guideTomorrow: 'Demain',
  guideNoProgram: 'Pas d’informations sur les programmes',
  guideYesterday: 'Hier',
  recents: 'Vues récemment',
  streamCount_one: '{{count}} flux',
  streamCount_other: '{{count}} flux',
  liveNow: 'En direct',
  favoriteNotSaved: "La modification de vos favoris n'a pas pu être enregistrée",
};
