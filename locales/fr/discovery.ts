export default {
  explorer: {
    inPlaylistDot: 'Dans votre playlist',
  },
};
