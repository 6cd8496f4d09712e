export default {
  expired: {
    title: 'Votre fournisseur refuse ce compte',
    message: 'L’abonnement est peut-être terminé. Renouvelez-le chez lui ou choisissez une autre playlist.',
  },
  listRefused: 'Votre fournisseur refuse cette liste. Demandez-lui si votre abonnement la comprend.',
};
