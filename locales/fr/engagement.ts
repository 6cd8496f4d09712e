export default {
  later: 'Plus tard',
  soloDev: {
    title: 'Merci d’être là',
    subtitle: 'Korvello est un projet indépendant. Ravi qu’il vous plaise.',
  },
  rating: {
    title: 'Korvello vous plaît ?',
    subtitle: 'Une note prend un instant et aide les autres à le découvrir.',
    cta: 'Noter',
  },
  discord: {
    title: 'Donnez votre avis',
    subtitle: 'Partagez vos idées et trouvez de l’aide dans la communauté.',
    cta: 'Rejoindre',
  },
};
