export default {
  title: 'Tout est prêt',
  subtitle: 'Votre playlist est prête. Voici trois bons points de départ.',
  subtitleNoPlaylist: 'Votre compte est prêt. Ajoutez une playlist quand vous voulez.',
  titleLoading: 'Votre playlist se charge encore',
  subtitleLoading:
    'Une longue playlist demande quelques minutes. Tout s’affichera tout seul, vous pouvez déjà commencer.',
  titleEmpty: 'Il n’y a encore rien à regarder',
  subtitleEmpty: 'La playlist est ajoutée, mais elle est vide. Demandez pourquoi à votre fournisseur.',
  pairHint: 'Vous avez une TV ? Ouvrez-y Korvello et associez-la à ce téléphone.',
  enter: 'Commencer',
  footer: 'Retrouvez le reste dans Moi › Découvrir.',
  tvFooter: 'Retrouvez le reste dans Réglages › Découvrir.',
};
