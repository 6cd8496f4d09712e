export default {
  invalidDate: 'Data desconhecida',
  authentication: 'Conta',
};
