/**
 * Supplies the strength grades and the criteria for a password. The minimum of 8 and the list of
 * special characters are plain text, so they must match the check that uses them.
 */
const passwordStrength = {
  allCriteriaMet: 'A strong password',
  fair: 'Fair',
  good: 'Good',
  lowercase: 'A small letter',
  minChars: 'At least 8 characters',
  number: 'A digit',
  special: 'One of @ $ ! % * ? &',
  strong: 'Strong',
  strongerWith: 'Stronger with',
  uppercase: 'A capital letter',
  weak: 'Weak',
} as const;
export default passwordStrength;

declare module 'i18next' {
  interface Texts {
    passwordStrength: typeof passwordStrength;
  }
}
