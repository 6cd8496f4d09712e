import { describe, expect, it } from 'vitest';
import {
  codesOf,
  findTrack,
  nameOf,
  usualAudio,
  usualAudioLanguages,
  usualSubtitle,
} from './fitting_tracks.ts';

/** Builds tracks from "language title" strings, such as "fre Forced". A "*" marks forced ones, "-" no language. */
const tracks = (kind: 'audio' | 'subtitle', ...names: string[]) =>
  names.map((name, at) => {
    const [language = '', ...title] = name.replace('*', '').split(' ');
    return {
      kind,
      id: String(at + 1),
      isForced: name.includes('*'),
      language: language === '-' ? null : language,
      title: title.join(' ') || null,
    };
  });
const written = (track: ReturnType<typeof tracks>[number] | undefined) =>
  track && [track.language ?? '-', track.title].filter(Boolean).join(' ');

describe.each(['audio', 'subtitle'] as const)('a choice of %s', (kind) => {
  it.each([
    [['fre', 'fre', 'eng']],
    [['fre', 'fre Commentary', 'fra']],
    [['eng Forced', 'fre Forced', 'eng', 'fre']],
    [['fre*', 'eng*', 'fre', 'eng', 'fre*']],
    [['eng* Signs', 'eng* Songs', 'eng Signs']],
    [['fre VFF', 'fre VFF', 'eng VFF', '- VFF', '- VFF']],
    [['-', '-', 'und', '- Stereo']],
  ])('finds each of %j again', (names) => {
    const all = tracks(kind, ...names);
    expect(all.map((track) => findTrack(all, nameOf(track, all)))).toEqual(all);
  });

  it.each<[string | undefined, string | undefined, string[], string | undefined]>([
    ['fre', undefined, ['eng', 'fre'], 'fre'],
    ['fre', undefined, ['eng', 'fra'], 'fra'], // another file, another code
    ['fr', undefined, ['fre French (forced)', 'fre French'], 'fre French'],
    ['fr', undefined, ['eng', 'fre French (forced)'], 'fre French (forced)'],
    ['fre', 'SDH', ['fre', 'fre SDH'], 'fre SDH'],
    ['fre', 'VFF', ['eng', 'fre VFQ'], 'fre VFQ'],
    ['fre', 'Stereo', ['eng Stereo', 'fre 5.1'], 'fre 5.1'],
    ['fre', 'Stereo', ['eng Stereo', 'ger'], undefined],
    ['fre', 'Stereo', ['eng', '- Stereo'], '- Stereo'],
    [undefined, 'Stereo', ['-', 'eng Stereo'], 'eng Stereo'], // no language is not a language
    [undefined, 'Track 2', ['eng', '- Stereo', '-'], undefined],
    ['fre', undefined, ['-', 'eng'], undefined],
    ['und', undefined, ['und', 'eng'], undefined],
    [undefined, undefined, ['-', 'eng'], undefined],
  ])('in "%s" with the title "%s" finds among %j', (language, title, names, expected) => {
    expect(written(findTrack(tracks(kind, ...names), { language, title }))).toBe(expected);
  });
});

it.each([
  [['fre', 'fre forced'], undefined],
  [['eng Forced', 'fre'], undefined],
  [['eng Forced', 'fre', 'fre Forced'], 'fre Forced'],
])('never takes other subtitles for the forced French ones (%j)', (names, expected) => {
  const found = findTrack(tracks('subtitle', ...names), { language: 'fre', title: 'Forced' });
  expect(written(found)).toBe(expected);
});

it.each([
  ['auto', 'pt-BR', ['eng', 'por'], 'por'],
  ['auto', 'es', ['eng', 'spa'], 'spa'],
  ['auto', 'ar', ['ger', 'eng', 'ara'], 'ara'],
  ['auto', 'ar', ['ger', 'eng'], 'eng'],
  ['auto', 'fr', ['ger', 'jpn'], 'ger'],
  ['fr', 'en', ['eng', 'fre'], 'fre'],
  ['original', 'en', ['jpn', 'eng'], undefined],
] as const)(
  'with the preference "%s" in an application in %s, %j',
  (preference, language, names, expected) => {
    expect(written(usualAudio(tracks('audio', ...names), preference, language))).toBe(expected);
  },
);

it.each([
  ['auto', 'es', 'es,spa,en,eng,fr,fre,fra'],
  ['auto', 'pt-BR', 'pt,por,en,eng,fr,fre,fra'],
  ['original', 'fr', ''],
] as const)(
  'with "%s" in an application in %s libmpv listens for %s',
  (preference, appLanguage, languages) => {
    expect(usualAudioLanguages(preference, appLanguage).join()).toBe(languages);
  },
);

it.each([
  ['fra', ['fr', 'fre', 'fra']],
  ['English', ['en', 'eng']],
  ['Track 2', []],
  ['Stereo', []],
])('knows all codes of "%s"', (word, codes) => {
  expect(codesOf(word)).toEqual(codes);
});

it('turns on the subtitles of the settings, but never those for foreign dialogue alone', () => {
  const own = tracks('subtitle', 'por Forced', 'por');
  expect(usualSubtitle(own, 'pt')).toBe(own[1]);
  expect(usualSubtitle([{ ...own[1]!, isForced: true }], 'pt')).toBeUndefined();
  expect(usualSubtitle(own, 'off')).toBeUndefined();
});
