export default {
  emailRequired: 'Introduza o seu e-mail',
  invalidEmail: 'Este e-mail não é válido',
  passwordTooShort: 'A palavra-passe precisa de pelo menos 8 caracteres',
  passwordsNotMatch: 'As duas palavras-passe não são iguais',
};
