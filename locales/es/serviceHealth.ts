export default {
  title: 'El servicio de cuentas tiene problemas',
  body: 'Tu sesión sigue abierta. Algunas funciones pueden fallar un rato.',
};
