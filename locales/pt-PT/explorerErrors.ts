export default {
  genericError: 'Ocorreu um erro. Tente novamente.',
  sessionExpired: 'A sua sessão expirou. Inicie sessão novamente.',
  serverTimeout: 'O servidor está a demorar a responder.',
  connectionRefused: 'Não foi possível ligar ao servidor. Verifique a sua ligação.',
};
