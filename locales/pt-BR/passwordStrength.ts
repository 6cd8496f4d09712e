export default {
  allCriteriaMet: 'Uma senha forte',
  fair: 'Razoável',
  good: 'Boa',
  lowercase: 'Uma letra minúscula',
  minChars: 'Pelo menos 8 caracteres',
  number: 'Um número',
  special: 'Um destes: @ $ ! % * ? &',
  strong: 'Forte',
  strongerWith: 'Mais forte com',
  uppercase: 'Uma letra maiúscula',
  weak: 'Fraca',
};
