export default {
  genericError: 'Algo deu errado. Tente novamente.',
  sessionExpired: 'Sua sessão expirou. Entre novamente.',
  serverTimeout: 'O servidor está demorando para responder.',
  connectionRefused: 'Não foi possível conectar ao servidor. Verifique sua conexão.',
};
