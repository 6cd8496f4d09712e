export default {
  title: 'Todo listo',
  subtitle: 'Tu playlist está preparada. Aquí tienes tres buenos comienzos.',
  subtitleNoPlaylist: 'Tu cuenta está lista. Añade una playlist cuando quieras.',
  titleLoading: 'Tu playlist aún se está cargando',
  subtitleLoading: 'Las listas largas tardan unos minutos. Todo aparecerá solo, así que puedes entrar.',
  titleEmpty: 'Todavía no hay nada que ver',
  subtitleEmpty:
    'La playlist se ha añadido, pero las listas de tu proveedor están vacías. Pregúntale por qué.',
  pairHint: '¿Tienes un televisor? Abre Korvello en él y vincúlalo con este móvil.',
  enter: 'Empezar a ver',
  footer: 'Encontrarás más en Mi espacio › Descubrir.',
  tvFooter: 'Encontrarás más en Ajustes › Descubrir.',
};
