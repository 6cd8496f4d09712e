export default {
  emailRequired: 'Saisissez votre adresse e-mail',
  invalidEmail: 'Cette adresse e-mail n’est pas valide',
  passwordTooShort: 'Le mot de passe doit contenir au moins 8 caractères',
  passwordsNotMatch: 'Les deux mots de passe ne sont pas identiques',
  urlRequired: 'Saisissez l’adresse',
  invalidUrlFormat: 'Ceci n’est pas une adresse. Elle devrait ressembler à ceci : http://server.example:8080',
  usernameRequiredXtream: 'Saisissez l’identifiant',
  passwordRequiredXtream: 'Saisissez le mot de passe',
  macAddressRequired: 'Saisissez l’adresse MAC',
};
