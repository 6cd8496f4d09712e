/**
 * Announces novelties; `title_one` and `title_other` are singular and plural for `{{count}}`.
 */
export default {
  eyebrow: 'Novidades',
  title_one: '{{count}} novidade',
  title_other: '{{count}} novidades',
  seeAll: 'Ver tudo',
  later: 'Mais tarde',
  tvHint: 'OK para experimentar · Voltar para fechar',
};
