export default {
  emailRequired: 'Digite seu e-mail',
  invalidEmail: 'Este e-mail não é válido',
  passwordTooShort: 'A senha precisa de pelo menos 8 caracteres',
  passwordsNotMatch: 'As duas senhas não são iguais',
};
