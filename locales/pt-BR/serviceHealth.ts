export default {
  title: 'O serviço de contas está com problemas',
  body: 'Você continua conectado. Alguns recursos podem ficar indisponíveis por um tempo.',
};
