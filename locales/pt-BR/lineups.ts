export default {
  compositions: 'Escalações',
  probable: 'Prováveis',
  official: 'Oficiais',
  final_: 'Finais',
  notYetAnnounced: 'Escalações ainda não anunciadas',
  seeAllStarters: 'Ver todos os titulares',
  seeLess: 'Ver menos',
  showSubstitutes: 'Mostrar reservas',
  hideSubstitutes: 'Ocultar reservas',
};
