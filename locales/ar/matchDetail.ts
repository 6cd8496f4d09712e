export default {
  yourPlayers: 'لاعبوك',
  remindMe: 'ذكّرني',
};
