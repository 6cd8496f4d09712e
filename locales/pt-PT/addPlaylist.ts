export default {
  body: 'Uma lista traz os canais, filmes e séries do seu fornecedor. Até poder adicionar a sua aqui, esta mostra o que o Korvello faz.',
  demo: 'Adicionar a lista de demonstração',
  failed: 'Não foi possível adicionar a lista. Tente novamente.',
  later: 'Mais tarde',
  title: 'A sua primeira lista',
};
