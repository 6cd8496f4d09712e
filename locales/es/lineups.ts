export default {
  compositions: 'Alineaciones',
  probable: 'Probables',
  official: 'Oficiales',
  final_: 'Definitivas',
  notYetAnnounced: 'Alineaciones aún no anunciadas',
  seeAllStarters: 'Ver todos los titulares',
  seeLess: 'Ver menos',
  showSubstitutes: 'Mostrar suplentes',
  hideSubstitutes: 'Ocultar suplentes',
};
