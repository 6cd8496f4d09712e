export default {
  title: 'La lecture est interrompue',
  message: "Le flux n'envoie plus rien. Réessayez, ou revenez plus tard.",
  close: 'Fermer',
  retry: 'Réessayer',
};
