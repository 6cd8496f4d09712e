export default {
  later: 'Más tarde',
  soloDev: {
    title: 'Gracias por estar aquí',
    subtitle: 'Korvello es un proyecto independiente. Qué bien que te guste.',
  },
  rating: {
    title: '¿Te gusta Korvello?',
    subtitle: 'Una valoración lleva un momento y ayuda a otros a encontrarlo.',
    cta: 'Valorar',
  },
  discord: {
    title: 'Da tu opinión',
    subtitle: 'Comparte ideas y recibe ayuda en la comunidad.',
    cta: 'Unirme',
  },
};
