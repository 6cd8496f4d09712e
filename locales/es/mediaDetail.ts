export default {
  officialTrailer: 'Tráiler oficial',
};
