export default {
  title: 'Todo listo',
  subtitle: 'Tu playlist está preparada. Aquí tienes tres buenos comienzos.',
  subtitleNoPlaylist: 'Tu cuenta está lista. Añade una playlist cuando quieras.',
  titleLoading: 'Tu playlist aún se está cargando',
  subtitleLoading: 'Una playlist larga tarda unos minutos. Todo aparecerá solo, así que ya puedes empezar.',
  titleEmpty: 'Todavía no hay nada que ver',
  subtitleEmpty: 'La playlist se ha añadido, pero está vacía. Pregunta a tu proveedor por qué.',
  pairHint: '¿Tienes un televisor? Abre Korvello en él y vincúlalo con este móvil.',
  enter: 'Empezar a ver',
  footer: 'Encontrarás más en Mi espacio › Descubrir.',
  tvFooter: 'Encontrarás más en Ajustes › Descubrir.',
};
