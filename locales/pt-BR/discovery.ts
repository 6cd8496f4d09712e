export default {
  explorer: {
    inPlaylistDot: 'Na sua playlist',
  },
};
