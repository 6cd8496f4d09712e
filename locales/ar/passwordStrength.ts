export default {
  allCriteriaMet: 'كلمة مرور قوية',
  fair: 'مقبولة',
  good: 'جيدة',
  lowercase: 'حرف صغير (a–z)',
  minChars: '8 أحرف على الأقل',
  number: 'رقم',
  special: 'أحد الرموز @ $ ! % * ? &',
  strong: 'قوية',
  strongerWith: 'أقوى مع',
  uppercase: 'حرف كبير (A–Z)',
  weak: 'ضعيفة',
};
