export default {
  failed: 'No se pudo cambiar de lista. {{error}}',
};
