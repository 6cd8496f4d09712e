export default {
  guideToday: 'Hoy',
  guideTomorrow: 'Mañana',
  guideNoProgram: 'Sin información de programas',
  guideYesterday: 'Ayer',
  recents: 'Vistos hace poco',
  streamCount_one: '{{count}} emisión',
  streamCount_other: '{{count}} emisiones',
  liveNow: 'En directo ahora',
  favoriteNotSaved: 'No se ha podido guardar el cambio en tus favoritos',
};
