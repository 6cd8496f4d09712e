import { expect, it } from 'vitest';
import { flattenVariantNames, languageRank, rankVariantLanguages } from './language_rank.ts';

it.each([
  ['|FR| Title', 'fr-FR', 0],
  ['|FR| Title 4K', 'fr-FR', 1],
  ['FR - Title', 'fr', 0],
  ['|VOSTFR|FR| Title', 'fr', 0],
  ['[EN] Title', 'fr-FR', 6],
  ['|DE| Title', 'fr-FR', 6],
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
])('ranks "%s" for %s: %d', (name, language, rank) => expect(languageRank(name, language)).toBe(rank));

it('ranks a whole catalogue at once', () => {
  const items = [
    { title: 'Le Parrain: Partie II', names: ['|EN| Parrain', '|FR| Le Parrain 4K'] },
    { title: '|FR| Matrix (Reloaded)', names: [] },
  ];
  const { names, offsets } = flattenVariantNames(
    items,
    (item) => item.names,
    (item) => item.title,
  );
  expect([...offsets]).toEqual([0, 2, 3]);
  const titles = items.map(({ title }) => title);
  expect(rankVariantLanguages({ titles, names, offsets, uiLanguage: 'fr' })).toEqual({
    keys: ['parrainpartie2', 'matrix'],
    mainKeys: ['parrain', ''],
    wholeKeys: ['', 'matrixreloaded'],
    ranks: [1, 0],
  });
});
