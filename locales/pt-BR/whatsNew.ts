export default {
  eyebrow: 'Novidades',
  title_one: '{{count}} novidade',
  title_other: '{{count}} novidades',
  seeAll: 'Ver todos os recursos',
  later: 'Depois',
  tvHint: 'OK para testar · Voltar para fechar',
};
