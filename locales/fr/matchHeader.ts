export default {
  vs: 'VS',
  finished: 'Terminé',
  live: 'En direct',
  home: 'Domicile',
  away: 'Extérieur',
};
