export default {
  conflict: 'Déjà en cours ailleurs',
  activeOn: 'Cet abonnement est utilisé sur {{device}}.',
  warning: 'Regarder sur les deux appareils peut interrompre l’un d’eux.',
  cancel: 'Annuler',
  watchAnyway: 'Regarder quand même',
};
