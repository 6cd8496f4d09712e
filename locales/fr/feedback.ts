export default {
  exit: {
    title: 'Pourquoi nous quittez-vous ?',
    body: 'Votre réponse nous aide à progresser. Rien n’est encore supprimé.',
    messageHint: 'Autre chose ? (facultatif)',
    skip: 'Passer',
    continue: 'Continuer',
  },
  reason: {
    playlist_not_working: 'Ma playlist ne fonctionne pas',
    add_failed: 'Je n’ai pas pu ajouter ma playlist',
    missing_feature: 'Il manque une fonction',
    bugs_slow: 'Des erreurs ou trop lent',
    other_app: 'J’utilise une autre application',
    no_subscription: 'Je n’ai plus de fournisseur',
    other: 'Autre raison',
  },
};
