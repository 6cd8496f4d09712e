export default {
  title: 'Le service des comptes est perturbé',
  body: 'Vous restez connecté. Certaines fonctions peuvent être indisponibles un moment.',
};
