export default {
  officialTrailer: 'Bande-annonce officielle',
};
