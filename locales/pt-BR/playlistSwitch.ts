export default {
  failed: 'Não foi possível trocar de lista. {{error}}',
};
