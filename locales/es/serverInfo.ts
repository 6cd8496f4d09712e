export default {
  invalidDate: 'Fecha desconocida',
  never: 'Nunca',
  authentication: 'Cuenta',
};
