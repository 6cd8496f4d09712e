export default {
  allCriteriaMet: 'Una contraseña segura',
  fair: 'Aceptable',
  good: 'Buena',
  lowercase: 'Una minúscula',
  minChars: 'Al menos 8 caracteres',
  number: 'Un número',
  special: 'Uno de estos: @ $ ! % * ? &',
  strong: 'Fuerte',
  strongerWith: 'Más segura con',
  uppercase: 'Una mayúscula',
  weak: 'Débil',
};
