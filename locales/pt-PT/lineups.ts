export default {
  compositions: 'Formações',
  probable: 'Prováveis',
  official: 'Oficiais',
  final_: 'Finais',
  notYetAnnounced: 'Formações ainda não anunciadas',
  seeAllStarters: 'Ver todos os titulares',
  seeLess: 'Ver menos',
  showSubstitutes: 'Mostrar suplentes',
  hideSubstitutes: 'Ocultar suplentes',
};
