export default {
  channelNotAvailable: 'هذه القناة ليست في قائمتك',
};
