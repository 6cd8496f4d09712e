export default {
  later: 'Depois',
  soloDev: {
    title: 'Obrigado por assistir',
    subtitle: 'O Korvello é um projeto independente. Que bom que você gosta.',
  },
  rating: {
    title: 'Gostando do Korvello?',
    subtitle: 'Uma avaliação é rápida e ajuda outros a encontrá-lo.',
    cta: 'Avaliar',
  },
  discord: {
    title: 'Dê sua opinião',
    subtitle: 'Compartilhe ideias e receba ajuda na comunidade.',
    cta: 'Participar',
  },
};
