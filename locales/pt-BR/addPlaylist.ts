export default {
  body: 'Uma lista traz os canais, filmes e séries do seu provedor. Até você poder adicionar a sua aqui, esta mostra o que o Korvello faz.',
  demo: 'Adicionar a lista de demonstração',
  failed: 'Não foi possível adicionar a lista. Tente novamente.',
  later: 'Mais tarde',
  title: 'Sua primeira lista',
};
