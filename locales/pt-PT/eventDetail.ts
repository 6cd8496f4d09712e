export default {
  channelNotAvailable: 'Este canal não está na sua playlist',
};
