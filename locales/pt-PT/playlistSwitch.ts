export default {
  failed: 'Não foi possível mudar de playlist. {{error}}',
};
