export default {
  invalidDate: 'Data desconhecida',
  never: 'Nunca',
  authentication: 'Conta',
};
