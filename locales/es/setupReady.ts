export default {
  title: 'Todo listo',
  subtitle: 'Tu lista está preparada. Aquí tienes tres buenos comienzos.',
  subtitleNoPlaylist: 'Tu cuenta está lista. Añade una lista cuando quieras.',
  pairHint: '¿Tienes TV? Abre Korvello en ella y vincúlala con este móvil.',
  enter: 'Empezar a ver',
  footer: 'Encontrarás más en Yo › Descubrir.',
  tvFooter: 'Encontrarás más en Ajustes › Descubrir.',
};
