export default {
  compositions: 'Onzes',
  probable: 'Prováveis',
  official: 'Oficiais',
  final_: 'Finais',
  notYetAnnounced: 'Onzes ainda não anunciados',
  seeAllStarters: 'Ver todos os titulares',
  seeLess: 'Ver menos',
  showSubstitutes: 'Mostrar suplentes',
  hideSubstitutes: 'Ocultar suplentes',
};
