export default {
  channelNotAvailable: 'Este canal no está en tu lista',
};
