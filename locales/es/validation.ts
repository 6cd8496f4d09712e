export default {
  emailRequired: 'Introduce tu correo electrónico',
  invalidEmail: 'Este correo electrónico no es válido',
  passwordTooShort: 'La contraseña necesita al menos 8 caracteres',
  passwordsNotMatch: 'Las dos contraseñas no coinciden',
};
