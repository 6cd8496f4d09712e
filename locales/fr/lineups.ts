export default {
  compositions: 'Compositions',
  probable: 'Probables',
  official: 'Officielles',
  final_: 'Définitives',
  notYetAnnounced: 'Compositions pas encore annoncées',
  seeAllStarters: 'Voir tous les titulaires',
  seeLess: 'Voir moins',
  showSubstitutes: 'Afficher les remplaçants',
  hideSubstitutes: 'Masquer les remplaçants',
};
