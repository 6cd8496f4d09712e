export default {
  title: 'O serviço de contas está com problemas',
  body: 'A sua sessão continua ativa. Algumas funções podem ficar indisponíveis por algum tempo.',
};
