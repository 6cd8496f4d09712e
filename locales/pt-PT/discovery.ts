export default {
  explorer: {
    inPlaylistDot: 'Na sua lista',
  },
};
