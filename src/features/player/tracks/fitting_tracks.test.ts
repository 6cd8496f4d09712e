import { describe, expect, it } from 'vitest';
import type { TrackChoice } from '#features/profiles';
import {
  chosenAudio,
  chosenSubtitle,
  codesOf,
  namesOf,
  usualAudio,
  usualAudioLanguages,
  usualSubtitle,
} from './fitting_tracks.ts';

/** Builds tracks from "language title" strings, such as "fre Forced". */
const tracks = (...names: string[]) =>
  names.map((name, at) => {
    const [language = '', ...title] = name.split(' ');
    return {
      kind: 'audio' as const,
      id: String(at + 1),
      isForced: false,
      language: language === '-' ? null : language,
      title: title.join(' ') || null,
    };
  });
const choice = (given: Partial<TrackChoice>): TrackChoice => ({ subEnabled: true, ...given });
const nameOf = (track: ReturnType<typeof tracks>[number] | undefined) =>
  track && [track.language ?? '-', track.title].filter(Boolean).join(' ');

describe('sound', () => {
  it.each<[Partial<TrackChoice>, string[], string | undefined]>([
    [{ audioLang: 'fre' }, ['eng', 'fre'], 'fre'],
    [{ audioLang: 'fre' }, ['eng', 'fra'], 'fra'], // another file, another code
    [{ audioLang: 'fre', audioTitle: 'Commentary' }, ['fre', 'fre Commentary'], 'fre Commentary'],
    [{ audioLang: 'fre', audioTitle: 'VFF' }, ['eng', 'fre VFQ'], 'fre VFQ'],
    [{ audioLang: 'fre', audioTitle: 'Stereo' }, ['eng Stereo', 'fre 5.1'], 'fre 5.1'],
    [{ audioLang: 'fre', audioTitle: 'Stereo' }, ['eng Stereo', 'ger'], undefined],
    [{ audioTitle: 'Stereo' }, ['-', 'eng Stereo'], 'eng Stereo'], // no language is not a language
    [{ audioLang: 'und' }, ['und', 'eng'], undefined],
    [{}, ['-', 'eng'], undefined],
    [{ audioTitle: 'Track 2' }, ['eng', '- Stereo', '-'], undefined],
  ])('%j chooses among %j', (chosen, names, expected) => {
    expect(nameOf(chosenAudio(tracks(...names), choice(chosen)))).toBe(expected);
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
      expect(nameOf(usualAudio(tracks(...names), preference, language))).toBe(expected);
    },
  );
});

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

describe('subtitles', () => {
  it.each<[Partial<TrackChoice>, string[], string | undefined]>([
    [{ subLang: 'fr' }, ['fre French (forced)', 'fre French'], 'fre French'],
    [{ subLang: 'fr' }, ['eng', 'fre French (forced)'], 'fre French (forced)'],
    [{ subLang: 'fre', subTitle: 'SDH' }, ['fre', 'fre SDH'], 'fre SDH'],
    [{ subLang: 'fre', subTitle: 'Forced' }, ['fre', 'fre forced'], undefined],
    [{ subLang: 'fre', subTitle: 'Forced' }, ['fre', 'fre Forced'], 'fre Forced'],
    [{ subLang: 'fre' }, ['-', 'eng'], undefined],
    [{ subTitle: 'Full' }, ['-', 'eng'], undefined],
    [{ subLang: 'eng', extSubLang: 'fr' }, ['eng', 'fre forced', 'fre'], 'fre'],
  ])('%j chooses among %j', (chosen, names, expected) => {
    expect(nameOf(chosenSubtitle(tracks(...names), choice(chosen)))).toBe(expected);
  });

  it('are the forced ones again that only a flag marks', () => {
    const own = tracks('fre', 'fre').map((track, at) => ({ ...track, isForced: at === 1 }));
    const { language, title } = namesOf(own[1]!);
    expect(chosenSubtitle(own, choice({ subLang: language!, subTitle: title! }))).toBe(own[1]);
    expect(chosenSubtitle(own, choice({ subLang: 'fre' }))).toBe(own[0]);
  });

  it('are those of the settings, but never those for foreign dialogue alone', () => {
    const own = tracks('por Forced', 'por');
    expect(usualSubtitle(own, 'pt')).toBe(own[1]);
    expect(usualSubtitle([{ ...own[1]!, isForced: true }], 'pt')).toBeUndefined();
    expect(usualSubtitle(own, 'off')).toBeUndefined();
  });
});
