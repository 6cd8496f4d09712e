export default {
  title: 'Tout est prêt',
  subtitle: 'Votre playlist est prête. Voici trois bons points de départ.',
  subtitleNoPlaylist: 'Votre compte est prêt. Ajoutez une playlist quand vous voulez.',
  pairHint: 'Vous avez une TV ? Ouvrez-y Korvello et associez-la à ce téléphone.',
  enter: 'Commencer',
  footer: 'Retrouvez le reste dans Moi › Découvrir.',
  tvFooter: 'Retrouvez le reste dans Réglages › Découvrir.',
};
