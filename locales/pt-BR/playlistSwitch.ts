export default {
  failed: 'Não foi possível trocar de playlist. {{error}}',
};
