export default {
  compositions: 'Compositions',
  probable: 'Probables',
  official: 'Officielles',
  final_: 'Définitives',
  loadingLineups: 'Chargement des compositions…',
  notYetAnnounced: 'Compositions pas encore annoncées',
  seeAllStarters: 'Voir tous les titulaires',
  seeLess: 'Voir moins',
  showSubstitutes: 'Afficher les remplaçants',
  hideSubstitutes: 'Masquer les remplaçants',
};
