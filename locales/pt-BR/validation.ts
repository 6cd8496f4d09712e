export default {
  emailRequired: 'Digite seu e-mail',
  invalidEmail: 'Este e-mail não é válido',
  passwordTooShort: 'A senha precisa de pelo menos 8 caracteres',
  passwordsNotMatch: 'As duas senhas não são iguais',
  urlRequired: 'Digite o endereço',
  invalidUrlFormat: 'Isto não é um endereço. Ele deveria ser assim: http://server.example:8080',
  usernameRequiredXtream: 'Digite o usuário',
  passwordRequiredXtream: 'Digite a senha',
  macAddressRequired: 'Digite o endereço MAC',
};
