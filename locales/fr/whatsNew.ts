export default {
  eyebrow: 'Nouveautés',
  title_one: '{{count}} nouveauté',
  title_other: '{{count}} nouveautés',
  seeAll: 'Voir toutes les fonctions',
  later: 'Plus tard',
  tvHint: 'OK pour essayer · Retour pour fermer',
};
