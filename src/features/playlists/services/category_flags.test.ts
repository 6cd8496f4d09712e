import { expect, it } from 'vitest';
import { categoryFlag, sampleCategoryFlags } from './category_flags.ts';

it.each([
  [' UKRAINE HD', '🇺🇦'],
  ['UK | Sports', '🇬🇧'],
  ['Français', '🇫🇷'],
  ['Для детей', '🌍'],
  ['', '🌍'],
])('"%s" has the flag %s', (name, flag) => expect(categoryFlag(name)).toBe(flag));

it('samples countries before it fills up', () => {
  const categories = ['France A', 'France B', 'Italy', 'France C', 'Spain', 'Kids', 'News'].map((name) => ({
    name,
  }));
  const sample = sampleCategoryFlags(categories).map(({ name }) => name);
  expect(sample).toEqual(['France A', 'Italy', 'Spain', 'Kids', 'France B', 'France C']);
});
