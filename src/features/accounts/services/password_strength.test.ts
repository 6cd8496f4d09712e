/*
 * Runs sample passwords through `passwordStrength` and compares level, unmet criteria and
 * `isComplete` in one assertion.
 */
import { expect, it } from 'vitest';
import { passwordStrength } from './password_strength.ts';

it.each([
  ['abc', 'weak', 'minChars uppercase number special'],
  ['éèàùçôîï', 'weak', 'lowercase uppercase number special'],
  ['abcdefgh', 'fair', 'uppercase number special'],
  ['Abcdefgh', 'good', 'number special'],
  ['Abcdefg1', 'strong', 'special'],
  ['Abcde1#', 'good', 'minChars special'],
  ['Abcde1!', 'strong', 'minChars'],
  ['Abcdef1!', 'strong', ''],
])('finds "%s" %s', (password, level, missing) => {
  const strength = passwordStrength(password);
  // Keeps the display order of the criteria, so the names in each row must follow it: "Abcde1#"
  // gives "minChars special".
  const unmet = strength.criteria.filter(({ isMet }) => !isMet).map(({ name }) => name);
  expect([strength.level, unmet.join(' '), strength.isComplete]).toEqual([level, missing, missing === '']);
});
