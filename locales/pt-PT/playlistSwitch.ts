export default {
  failed: 'Não foi possível mudar de lista. {{error}}',
};
