export default {
  emailRequired: 'Saisissez votre adresse e-mail',
  invalidEmail: 'Cette adresse e-mail n’est pas valide',
  passwordTooShort: 'Le mot de passe doit contenir au moins 8 caractères',
  passwordsNotMatch: 'Les deux mots de passe ne sont pas identiques',
};
