export default {
  allCriteriaMet: 'Una contraseña segura',
  fair: 'Aceptable',
  good: 'Buena',
  lowercase: 'Una minúscula',
  minChars: 'Al menos 8 caracteres',
  number: 'Un número',
  special: 'Uno de estos: @ $ ! % * ? &',
  strong: 'Fuerte',
  uppercase: 'Una mayúscula',
  weak: 'Débil',
};
