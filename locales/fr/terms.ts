export default {
  mustAccept: 'Veuillez d’abord accepter les conditions',
  title: 'Conditions',
};
