export default {
  mediaNotFound: 'No se ha encontrado este título',
};
