export default {
  tagline: 'Sua TV, do seu jeito',
};
