export default {
  body: 'Une playlist apporte les chaînes, films et séries de votre fournisseur. En attendant de pouvoir ajouter la vôtre ici, celle-ci montre ce que Korvello sait faire.',
  demo: 'Ajouter la playlist de démonstration',
  failed: 'La playlist n’a pas pu être ajoutée. Réessayez.',
  later: 'Plus tard',
  title: 'Votre première playlist',
};
