export default {
  title: 'Descubre Korvello',
  triedLabel: 'Funciones probadas',
  progress: '{{done}} de {{total}}',
  newBadge: 'Nuevo',
  tried: 'Probado',
  actionSet: 'Ajustar',
  actionCreate: 'Crear',
  actionSee: 'Ver',
  actionTry: 'Probar',
  area: {
    sources: 'Cuenta y playlists',
    discover: 'Encuentra qué ver',
    watch: 'Películas y series',
    live: 'TV en directo',
    player: 'Reproductor',
    alerts: 'Deporte y alertas',
  },
};
