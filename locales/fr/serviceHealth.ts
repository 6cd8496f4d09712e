export default {
  title: 'Le service des comptes est perturbé',
  body: 'Votre session reste ouverte. Certaines fonctions peuvent être indisponibles un moment.',
};
