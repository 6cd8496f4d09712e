export default {
  eyebrow: 'Novedades',
  title_one: '{{count}} novedad',
  title_other: '{{count}} novedades',
  seeAll: 'Ver todas las funciones',
  later: 'Más tarde',
  tvHint: 'OK para probar · Atrás para cerrar',
};
