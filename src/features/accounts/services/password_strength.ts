/**
 * Rates a password by how many of the five criteria it meets, and returns the result for each
 * criterion beside the level.
 */
export type PasswordCriterion = 'minChars' | 'lowercase' | 'uppercase' | 'number' | 'special';
export type PasswordStrengthLevel = 'weak' | 'fair' | 'good' | 'strong';

/** In display order. Non-ASCII letters match none of the criteria. */
const CRITERIA: readonly [PasswordCriterion, RegExp][] = [
  ['minChars', /^.{8,}$/su],
  ['lowercase', /[a-z]/],
  ['uppercase', /[A-Z]/],
  ['number', /\d/],
  ['special', /[@$!%*?&]/],
];
const LEVELS: readonly PasswordStrengthLevel[] = ['weak', 'weak', 'fair', 'good', 'strong', 'strong'];

/**
 * Four met criteria already give 'strong', as five do, so only `isComplete` tells "Abcdefg1" from
 * "Abcdef1!". An empty password meets none and is 'weak'.
 */
export function passwordStrength(password: string) {
  const criteria = CRITERIA.map(([name, sign]) => ({ name, isMet: sign.test(password) }));
  const met = criteria.filter(({ isMet }) => isMet).length;
  return { criteria, level: LEVELS[met]!, isComplete: met === CRITERIA.length };
}
