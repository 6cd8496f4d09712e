export default {
  officialTrailer: 'Trailer oficial',
};
