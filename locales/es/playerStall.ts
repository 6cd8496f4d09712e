export default {
  title: 'La reproducción se ha detenido',
  message: 'La emisión ya no envía nada. Inténtalo de nuevo o vuelve más tarde.',
  close: 'Cerrar',
  retry: 'Reintentar',
};
