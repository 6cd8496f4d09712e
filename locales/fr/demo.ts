export default {
  discoveryTitle: 'Essayez une chaîne',
  discoverySubtitle: 'Découvrez le lecteur avant d’ajouter votre playlist.',
  badge: 'DÉMO',
  addYourSource: 'Ajouter votre playlist',
};
