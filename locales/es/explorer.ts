export default {
  noProgramInfo: 'Sin información del programa',
  noIptvSource: 'Aún no hay proveedor de TV',
  addPlaylistToDiscover: 'Añade la lista de tu proveedor para ver aquí sus canales.',
  addSource: 'Añadir una lista',
  streamError: 'No se puede abrir esta emisión en este momento.',
  filters: {
    movies: 'Películas',
    series: 'Series',
  },
  resumeNotInPlaylist: 'Este título ya no está en tu lista.',
  collectionSingular: 'colección',
  collectionPlural: 'colecciones',
  collectionUpper: 'COLECCIÓN',
  collectionTitleCount_one: '{{count}} título',
  collectionTitleCount_other: '{{count}} títulos',
  inThisCollection: 'En esta colección',
  noResults: 'Sin resultados',
};
