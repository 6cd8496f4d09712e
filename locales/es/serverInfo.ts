export default {
  invalidDate: 'Fecha desconocida',
  authentication: 'Cuenta',
};
