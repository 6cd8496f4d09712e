export default {
  guideToday: 'Hoje',
  guideTomorrow: 'Amanhã',
  guideNoProgram: 'Sem informações da programação',
  guideYesterday: 'Ontem',
  recents: 'Vistos há pouco',
  streamCount_one: '{{count}} transmissão',
  streamCount_other: '{{count}} transmissões',
  liveNow: 'No ar agora',
  favoriteNotSaved: 'Não foi possível salvar a alteração nos seus favoritos',
};
