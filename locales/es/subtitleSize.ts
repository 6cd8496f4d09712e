export default {
  title: 'Tamaño de los subtítulos',
};
