export default {
  portuguese: {
    title: 'Ahora en portugués',
    body: 'Korvello habla portugués de Brasil y de Portugal.',
  },
  pairTv: {
    title: 'Vincular un televisor',
    body: 'Inicia sesión en tu televisor con un código, sin contraseña.',
  },
  profiles: {
    title: 'Perfiles',
    body: 'Cada uno con sus favoritos y su historial.',
  },
  sync: {
    title: 'Todo sincronizado',
    body: 'Favoritos y progreso te siguen en cada dispositivo.',
  },
  multiPlaylist: {
    title: 'Varias playlists',
    body: 'Añade todos tus proveedores y cambia entre ellos.',
  },
  moodRoulette: {
    title: 'Ruleta del ánimo',
    body: 'Di cómo te sientes y recibe algo para ver.',
  },
  communityTrending: {
    title: 'Tendencias',
    body: 'Los títulos más vistos del momento.',
  },
  actorPages: {
    title: 'Páginas de actores',
    body: 'Toca el nombre de un actor para ver sus películas en tu playlist.',
  },
  groupedVersions: {
    title: 'Todas las versiones juntas',
    body: 'Calidades e idiomas bajo un solo cartel.',
  },
  hiddenCategories: {
    title: 'Ocultar categorías',
    body: 'Quédate solo con las categorías que ves.',
  },
  autoplayNext: {
    title: 'Siguiente episodio',
    body: 'El siguiente episodio empieza solo.',
  },
  skipIntro: {
    title: 'Saltar la intro',
    body: 'Salta resúmenes y cabeceras con un toque.',
  },
  resume: {
    title: 'Sigue donde lo dejaste',
    body: 'Lo que empezaste te espera en el inicio.',
  },
  xray: {
    title: 'X-Ray',
    body: 'Mira el reparto sin salir de la película.',
  },
  liveQuality: {
    title: 'Calidad del directo',
    body: 'Elige con qué calidad empiezan los canales.',
  },
  liveGrouped: {
    title: 'Canales ordenados',
    body: 'Cada canal aparece una vez, con todas sus calidades.',
  },
  liveRecents: {
    title: 'Canales recientes',
    body: 'Vuelve enseguida a lo último que viste.',
  },
  replay: {
    title: 'Repeticiones',
    body: 'Mira desde la guía un programa que te perdiste.',
  },
  tvHome: {
    title: 'Canales en tu inicio',
    body: 'Tus canales, a una pulsación.',
  },
  tvLongPress: {
    title: 'Mantén OK para más',
    body: 'Mantén OK en un canal para ver sus opciones.',
  },
  onlineSubtitles: {
    title: 'Subtítulos en línea',
    body: 'Encuentra subtítulos en tu idioma mientras ves la película.',
  },
  gestures: {
    title: 'Gestos del reproductor',
    body: 'Doble toque para saltar, desliza para el volumen.',
  },
  pipBackground: {
    title: 'Sigue reproduciendo',
    body: 'La reproducción sigue mientras usas otra app.',
  },
  keyboardShortcuts: {
    title: 'Atajos de teclado',
    body: 'Controla el reproductor con el teclado.',
  },
  downloads: {
    title: 'Descargas',
    body: 'Llévate películas y episodios, sin conexión.',
  },
  matchSheet: {
    title: 'Ficha del partido',
    body: 'Alineaciones, marcador y el canal que lo emite.',
  },
  notifications: {
    title: 'Notificaciones',
    body: 'Entérate cuando empieza un partido o llega un título.',
  },
  monitoring: {
    title: 'Estado del proveedor',
    body: 'Mira si tu proveedor es fiable y rápido.',
  },
  expiryAlert: {
    title: 'Aviso de caducidad',
    body: 'Entérate con tiempo de cuándo termina tu suscripción.',
  },
};
