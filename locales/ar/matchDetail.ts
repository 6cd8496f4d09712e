export default {
  yourPlayers: 'لاعبوك',
  remindMe: 'تذكيري',
};
