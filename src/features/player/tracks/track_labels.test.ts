/*
 * Checks the labels of single tracks, then those of whole lists, where tracks that would be called
 * alike must be told apart.
 */
import { expect, it } from 'vitest';
import { trackLabel, trackLabels } from './track_labels.ts';

// "SDH" counts only in capitals, so "English sdh 5.1" becomes plain "English", and a sound layout
// is named for audio only. A title of 40 characters stays whole, while one of 41 is cut to 37 and
// an ellipsis.
it.each([
  ['audio', 'fre', 'Français 5.1 AC3', 'Français (5.1)'],
  ['subtitle', 'eng', 'English SDH', 'English [SDH]'],
  ['subtitle', 'eng', 'English sdh 5.1', 'English'],
  ['audio', 'UND', "Director's Commentary", "[Director's Commentary]"],
  ['audio', 'ger', 'Dolby Atmos 7.1', 'Deutsch (Atmos)'],
  ['audio', 'no', '5.1.2', 'Norsk (5.1)'],
  ['subtitle', null, 'VOSTFR forced', '[VOSTFR]'],
  ['subtitle', null, '| forced', '[Forced]'],
  ['subtitle', null, 'English, Full | by somebody', 'English, Full'],
  ['subtitle', 'pt-BR', null, 'PT-BR'],
  ['audio', null, null, 'Track 3'],
  ['audio', null, '   ', 'Track 3'],
  ['audio', null, 'x'.repeat(40), 'x'.repeat(40)],
  ['audio', null, 'x'.repeat(41), `${'x'.repeat(37)}…`],
] as const)('calls the %s track (%s, "%s") "%s"', (kind, language, title, label) => {
  expect(trackLabel({ kind, id: '3', language, title, isForced: false })).toBe(label);
});

it('marks forced subtitles that only say so by a flag', () => {
  const track = { kind: 'subtitle', id: '3', language: 'fre', title: null, isForced: true } as const;
  expect(trackLabel(track)).toBe('Français [Forced]');
});

// In the third case "English" says no more than the language and null has no title, so both get a
// number. "SDH" already makes a label of its own.
it.each([
  [
    ['Signs', 'Full'],
    ['English · Signs', 'English · Full'],
  ],
  [
    [null, 'Signs'],
    ['English', 'English · Signs'],
  ],
  [
    ['English', null, 'SDH'],
    ['English 1', 'English 2', 'English [SDH]'],
  ],
  [
    ['Full', 'Full'],
    ['English · Full 1', 'English · Full 2'],
  ],
])('tells the English tracks %j apart as %j', (titles, labels) => {
  const tracks = titles.map((title, at) => ({ id: String(at), title, language: 'eng', isForced: false }));
  expect(trackLabels(tracks.map((track) => ({ ...track, kind: 'subtitle' })))).toEqual(labels);
});
