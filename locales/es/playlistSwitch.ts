export default {
  failed: 'No se ha podido cambiar de playlist. {{error}}',
};
