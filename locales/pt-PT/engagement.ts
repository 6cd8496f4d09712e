export default {
  later: 'Mais tarde',
  soloDev: {
    title: 'Obrigado por estar aqui',
    subtitle: 'O Korvello é um projeto independente. Ainda bem que gosta.',
  },
  rating: {
    title: 'Está a gostar do Korvello?',
    subtitle: 'Uma avaliação é rápida e ajuda outros a encontrá-lo.',
    cta: 'Avaliar',
  },
  discord: {
    title: 'Dê a sua opinião',
    subtitle: 'Partilhe ideias e receba ajuda na comunidade.',
    cta: 'Participar',
  },
};
