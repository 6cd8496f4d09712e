export default {
  home: 'Domicile',
  away: 'Extérieur',
};
