export default {
  allCriteriaMet: 'Un mot de passe solide',
  fair: 'Moyen',
  good: 'Bon',
  lowercase: 'Une minuscule',
  minChars: 'Au moins 8 caractères',
  number: 'Un chiffre',
  special: 'Un caractère parmi @ $ ! % * ? &',
  strong: 'Fort',
  strongerWith: 'Plus solide avec',
  uppercase: 'Une majuscule',
  weak: 'Faible',
};
