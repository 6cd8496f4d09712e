/*
 * Checks the order, filtering and labels of the X-Ray sections, the line under the title and the
 * shortened cast names. Credits pass through `mediaCreditsFromJson`, so the inputs have the shape
 * the app uses.
 */
import type { TFunction } from 'i18next';
import { expect, it } from 'vitest';
import { mediaCreditsFromJson } from '#provider/catalogue/media_credits.ts';
import { buildXRaySections, shortCastName, xrayMetaLine } from './xray_sections.ts';

/**
 * Returns the last part of the key and the name, if given: `playerControls.xrayPause.byDirector`
 * with A becomes "byDirector A".
 */
const t = ((key: string, values?: { name: string }) =>
  key === 'common.listSeparator'
    ? ', '
    : [key.split('.').at(-1), values?.name].filter(Boolean).join(' ')) as TFunction;

it('orders the sections and leaves out what is empty', () => {
  const credits = mediaCreditsFromJson({
    facts: [{ type: 'award', text: ' Golden Sail ', detail: 'Best Picture', year: 2020 }],
    trivia: [
      { type: 'tagline', text: 'No way back' },
      { type: 'Budget', text: '$2M' },
      { type: 'revenue', text: ' ' },
    ],
    crew: ['', 'A', 'B', 'C', 'D', 'E', 'F'].map((name, at) => ({
      name,
      job: ['Director', 'Director', 'Music'][at] ?? 'Grip',
    })),
    keywords: ['heist', ' ', 'betrayal'],
  });
  // "Budget" with a capital misses the lookup and gets the general heading. The blank revenue and
  // the nameless director vanish, and F falls beyond the five people listed.
  expect(buildXRaySections(t, credits)).toMatchObject([
    { title: 'typeAward', text: 'Golden Sail', detail: 'Best Picture · 2020' },
    { title: 'typeTagline', isQuote: true },
    { title: 'trivia', text: '$2M' },
    { title: 'typeCrew', text: 'A (directing), B (jobMusic), C (Grip), D (Grip), E (Grip)' },
    { title: 'typeThemes', text: 'heist, betrayal', chips: ['heist', 'betrayal'] },
  ]);
  expect(xrayMetaLine(t, credits, 2019, 'Drama')).toBe('2019 · Drama · byDirector A · music B');
  expect(buildXRaySections(t, mediaCreditsFromJson({}))).toEqual([]);
});

// The cases cover a title, a slash, a bracketed note that leaves nothing, and no character.
it.each([
  ['Dr. Ada Marsh (voice)', 'Ada'],
  ['Himself / Herself', 'Himself'],
  ['(uncredited)', 'Noor'],
  [null, 'Noor'],
])('calls the character %s "%s"', (character, short) =>
  expect(shortCastName({ character, name: 'Noor Vale' })).toBe(short),
);
