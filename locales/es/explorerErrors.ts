export default {
  genericError: 'Algo ha salido mal. Inténtalo de nuevo.',
  sessionExpired: 'Tu sesión ha caducado. Inicia sesión de nuevo.',
  serverTimeout: 'El servidor tarda demasiado en responder.',
  connectionRefused: 'No se puede conectar con el servidor. Comprueba tu conexión.',
};
