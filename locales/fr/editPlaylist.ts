export default {
  title: 'Modifier la playlist',
  subtitle: 'Nom, adresse et identifiants',
  securityNotice: 'Saisissez à nouveau le mot de passe : il n’est jamais affiché, même ici.',
  nameRequired: 'Saisissez un nom',
  minChars: 'Au moins 3 caractères',
  saveChanges: 'Enregistrer',
  updatedSuccess: '« {{name}} » est enregistrée',
};
