export default {
  noProgramInfo: 'Sin información del programa',
  noIptvSource: 'Aún no hay proveedor de TV',
  addPlaylistToDiscover: 'Añade la lista de tu proveedor para ver aquí sus canales.',
  addSource: 'Añadir una lista',
  streamError: 'Este canal no se puede abrir ahora mismo.',
  filters: {
    movies: 'Películas',
    series: 'Series',
  },
};
