/*
 * Checks how names of versions become tiers, labels and hints, from cleaning one name up to
 * building a whole menu. Translation only cuts the prefix off a key, so "uhd" in an expected label
 * is a key, while "Film" comes from the name. Only the last test passes a language, which adds
 * languages, subtitles and editions to the labels.
 */
import { expect, it } from 'vitest';
import { namedVersionOf } from './quality_labels.ts';
import { readTitleName } from './title_names.ts';
import { buildVersionMenu, classifyVersion, cleanVersionName, qualityTier } from './version_menu.ts';

const translate = (key: string) => key.replace('playerControls.qualityMenu.', '');

// Fewer than three characters left over count as no name, hence null for "VO". A rest wholly in
// capitals is lowered except for its first letter.
it.each([
  ['FHD | MULTI', null],
  ['THE MATRIX 4K', 'The matrix'],
  ["Director's Cut (4K)", "Director's Cut"],
  ['VO', null],
  ['VOSTFR', 'Vostfr'],
])('takes the quality out of "%s": %s', (name, rest) => expect(cleanVersionName(name)).toBe(rest));

// "full hd" also contains the word "HD"; it gets 6 because the tiers are tried from the highest
// down.
it.each([
  ['Film 2160p Dolby Vision', 8, '4K', 'uhd · Film · Dolby Vision'],
  ['MULTI full hd', 6, '1080p', 'fhd · multi'],
  ['720', 4, '720p', 'hd'],
  ['480p', 2, 'SD', 'sd'],
  ['VO', null, null, 'unknown'],
  ['VOSTFR IMAX', null, 'IMAX', 'Vostfr · IMAX'],
])('classifies "%s"', (name, tier, shortLabel, menuLabel) => {
  const version = classifyVersion({ quality: name, label: name }, translate);
  expect(version).toMatchObject({ tier, shortLabel, menuLabel });
});

it('trusts "SD" only where a name told it', () => {
  expect(qualityTier({ quality: 'SD', label: '' })).toBe(null);
  expect(qualityTier({ quality: 'SD', label: 'Arcadia 576p' })).toBe(1);
  // A given `qualityKnown` decides before the label is looked at, in both directions: false hides
  // even "FHD".
  expect(qualityTier({ quality: 'SD', label: '', qualityKnown: true })).toBe(1);
  expect(qualityTier({ quality: 'FHD', label: '', qualityKnown: false })).toBe(null);
  expect(qualityTier({ quality: '4K', label: '' })).toBe(4);
});

it('numbers equal versions and says a shared hint once', () => {
  const shown = (...names: string[]) => {
    const { rows, commonHint } = buildVersionMenu(
      names.map((name) => ({ quality: name, label: name })),
      translate,
    );
    return [commonHint, ...rows.map(({ menuLabel, hint }) => [menuLabel, hint])];
  };
  expect(shown('Film FHD', 'Film 1080p')).toEqual([
    'fhdHint',
    ['fhd · Film · 1', ''],
    ['fhd · Film · 2', ''],
  ]);
  // "A" and "B" are too short to be names. No version has a tier, so the shared hint is the one
  // for a wholly unknown menu.
  expect(shown('A', 'B', 'VOSTFR')).toEqual([
    'allUnknownHint',
    ['unknown · 1', ''],
    ['unknown · 2', ''],
    ['Vostfr', ''],
  ]);
  expect(shown('4K', 'HD')).toEqual([null, ['uhd', 'uhdHint'], ['hd', 'hdHint']]);
  // Sharing a hint takes two versions, so a single one keeps its own.
  expect(shown('4K')).toEqual([null, ['uhd', 'uhdHint']]);
  expect(buildVersionMenu([], translate)).toEqual({ rows: [], commonHint: null });
});

it('calls the versions of a film by what their names add to its title', () => {
  const labelsOf = (...names: string[]) => {
    const options = names.map((label) => ({ ...namedVersionOf(readTitleName(label)), label }));
    return buildVersionMenu(options, translate, 'en').rows.map(({ menuLabel }) => menuLabel);
  };
  expect(labelsOf('FR - Dune 4K', 'EN - Dune 4K', 'Dune MULTI', 'DE - Dune', 'Dune')).toEqual([
    'uhd · French',
    'uhd · English',
    'multi',
    'German',
    'unknown',
  ]);
  expect(
    labelsOf('Dune (2021) [Azione Avventura] ⭐7.6', 'Dune [L]', "Dune (Director's Cut) HD", 'DE - Dune OmU'),
  ).toEqual(['unknown', 'subtitled', "hd · Director's cut", 'German · subtitled']);
  // All three are "unknown" at first. The brackets replace that word for one, and the two still
  // alike are numbered.
  expect(labelsOf('Dune (Fan Edit)', 'Dune', 'Dune 2021')).toEqual([
    'Fan Edit',
    'unknown · 1',
    'unknown · 2',
  ]);
  expect(labelsOf('FR - Dune', 'FR - Dune')).toEqual(['French · 1', 'French · 2']);
  // Languages given with the option take the place of those read from the label.
  const fromCategory = { quality: 'SD', qualityKnown: false, label: 'Dune', languages: ['es'] };
  expect(buildVersionMenu([fromCategory], translate, 'en').rows).toMatchObject([
    { menuLabel: 'Spanish', hint: 'unknownHint' },
  ]);
});
