export default {
  title: 'Taille des sous-titres',
};
