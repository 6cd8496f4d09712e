export default {
  tagline: 'A sua TV, à sua maneira',
};
