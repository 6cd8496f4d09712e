export default {
  title: 'O serviço de contas está com problemas',
  body: 'Sua sessão continua aberta. Alguns recursos podem ficar indisponíveis por um tempo.',
};
