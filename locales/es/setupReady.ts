export default {
  title: 'Todo listo',
  subtitle: 'Tu playlist está preparada. Aquí tienes tres buenos comienzos.',
  subtitleNoPlaylist: 'Tu cuenta está lista. Añade una playlist cuando quieras.',
  pairHint: '¿Tienes un televisor? Abre Korvello en él y vincúlalo con este móvil.',
  enter: 'Empezar a ver',
  footer: 'Encontrarás más en Mi espacio › Descubrir.',
  tvFooter: 'Encontrarás más en Ajustes › Descubrir.',
};
