/**
 * Says what is missing or malformed in a form field. The 8 in `passwordTooShort` is plain text, so
 * it has to be changed together with the limit it describes.
 */
export default {
  emailRequired: 'Introduza o seu e-mail',
  invalidEmail: 'Este e-mail não é válido',
  passwordTooShort: 'A palavra-passe precisa de pelo menos 8 caracteres',
  passwordsNotMatch: 'As duas palavras-passe não são iguais',
  urlRequired: 'Introduza o endereço',
  invalidUrlFormat: 'Isto não é um endereço. Deveria ser assim: http://server.example:8080',
  usernameRequiredXtream: 'Introduza o utilizador',
  passwordRequiredXtream: 'Introduza a palavra-passe',
  macAddressRequired: 'Introduza o endereço MAC',
};
