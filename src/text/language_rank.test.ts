import { expect, it } from 'vitest';
import { languageRank } from './language_rank.ts';

it.each([
  ['|FR| Title', 'fr-FR', 0],
  ['|FR| Title 4K', 'fr-FR', 1],
  ['FR - Title', 'fr', 0],
  ['|VOSTFR|FR| Title', 'fr', 0],
  ['[EN] Title', 'fr-FR', 8],
  ['|DE| Title', 'fr-FR', 8],
  ['Title VOSTFR', 'fr', 4],
  ['Title VOSTFR', 'en', 6],
  ['Title (Legendado)', 'en', 6],
  ['Title (Legendado)', 'pt-PT', 0],
  ['Title (Dublado)', 'en', 8],
  ['Title VO', 'en', 4],
  ['Title MULTI', 'fr-FR', 4],
  ['|MULTI HDR| Title', 'fr-FR', 5],
  ['', 'fr-FR', 4],
  ['|BR| Título', 'pt-BR', 0],
  ['|PT| Título', 'pt-BR', 2],
  ['|PT| Título', 'pt-PT', 0],
  ['|BR| Título', 'pt-PT', 2],
  ['AR - كثيب', 'ar', 0],
  ['كثيب', 'ar', 4],
  ['Title 2160p', 'en', 5],
])('ranks "%s" for %s: %d', (name, language, rank) =>
  expect(languageRank({ name, categoryLanguage: null }, language)).toBe(rank),
);

it.each([
  ['Title', 'fr', 0],
  ['Title 4K', 'fr', 1],
  ['Title', 'en', 8],
  ['|EN| Title', 'fr', 8],
  ['Title MULTI', 'fr', 4],
])('ranks "%s" in a category in %s for "fr": %d', (name, categoryLanguage, rank) =>
  expect(languageRank({ name, categoryLanguage }, 'fr')).toBe(rank),
);
