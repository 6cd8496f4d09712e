export default {
  title: 'La lecture est interrompue',
  message: 'Le flux n’envoie plus rien. Réessayez, ou revenez plus tard.',
  close: 'Fermer',
  retry: 'Réessayer',
  diagnosing: 'Recherche de la cause…',
  keepsTrying: 'Le lecteur continue d’essayer.',
  cause: {
    deadStream: 'La chaîne n’envoie rien pour le moment.',
    forbidden:
      'Le fournisseur refuse ce flux. Votre abonnement a peut-être expiré, ou il est utilisé ailleurs.',
    inUse: 'Votre abonnement est utilisé sur un autre appareil.',
    notFound: 'Le fournisseur n’a plus ce flux.',
    providerBusy: 'Le fournisseur est saturé.',
    serverError: 'Le serveur du fournisseur a un problème.',
    unreachable: 'Le fournisseur est injoignable. Vérifiez votre connexion.',
    webPage: 'Le fournisseur envoie une page web à la place de cette chaîne.',
  },
};
