export default {
  emailRequired: 'Introduce tu correo electrónico',
  invalidEmail: 'Este correo electrónico no es válido',
  passwordTooShort: 'La contraseña necesita al menos 8 caracteres',
  passwordsNotMatch: 'Las dos contraseñas no coinciden',
  urlRequired: 'Escribe la dirección',
  invalidUrlFormat: 'Esto no es una dirección. Debería parecerse a esto: http://server.example:8080',
  usernameRequiredXtream: 'Escribe el usuario',
  passwordRequiredXtream: 'Escribe la contraseña',
  macAddressRequired: 'Escribe la dirección MAC',
};
