export default {
  guideToday: 'Hoje',
  guideTomorrow: 'Amanhã',
  guideNoProgram: 'Sem informação da programação',
  guideYesterday: 'Ontem',
  recents: 'Vistos há pouco',
  streamCount_one: '{{count}} emissão',
  streamCount_other: '{{count}} emissões',
  liveNow: 'No ar agora',
  favoriteNotSaved: 'Não foi possível guardar a alteração aos seus favoritos',
};
