import { expect, it } from 'vitest';
import { channelBaseName } from './base_name.ts';
import { cleanChannelName } from './listed_name.ts';
import { decodeChannelName, normaliseChannelText } from './match_text.ts';
import { readChannelName } from './provider_name.ts';
import { channelSearchKey } from './sent_key.ts';
import { isPlaceholderChannel, isSeparatorName } from './separator_names.ts';
import { channelDisplayName } from './shown_name.ts';
import { favoriteKey } from './stored_key.ts';

it.each([
  // name, catalogue name, favourite key, search key, base name
  ['TF1 FHD', 'TF1', 'tf1', 'tf1', 'TF1'],
  ['tf1', 'tf1', 'tf1', 'tf1', 'tf1'],
  ['|FR| TF1 FHD (Backup) ★', '|FR| TF1 ★', 'fr tf1 () ★', 'tf1 backup', 'TF1'],
  ['FR: Canal+ HD', 'FR: Canal+', 'fr: canal+', 'canal', 'Canal+'],
  ['Canal+_Sport-HD', 'Canal+_Sport-', 'canal+ sport', 'canal sport', 'Canal+_Sport-'],
  ['Canal Plus', 'Canal Plus', 'canal plus', 'canal', 'Canal Plus'],
  ['canal+ france', 'canal+ france', 'canal+ france', 'canal', 'canal+ france'],
  [
    'VIP: [UK] Sky ▀▄ (only 50 fps) FHD++ 4K',
    'VIP: [UK] Sky (only)',
    'vip: [uk] sky ▀▄ (only 50 fps) ++',
    'vip uk sky only 50 fps',
    'Sky ▀▄',
  ],
  ['FHD', 'FHD', '', '', 'FHD'],
])('reads the channel "%s"', (name, cleaned, favourite, search, base) => {
  expect([
    cleanChannelName(name),
    favoriteKey({ name }),
    channelSearchKey(name),
    channelBaseName(name),
  ]).toEqual([cleaned, favourite, search, base]);
});

it.each([
  ['ONE HD MUSIC FHD', 'ONE HD MUSIC', 'FHD'],
  ['beIN SPORTS HD 1', 'beIN SPORTS 1', 'HD'],
  ['FR | M6 | HD', 'FR | M6', 'HD'],
  ['|FR-HD| TF1', '|FR| TF1', 'HD'],
  ['🇫🇷 TF1ᴴᴰ', '|FR| TF1', 'HD'],
  ['Canal + HD', 'CANAL+', 'HD'],
  ['Canal+_Sport-HD', 'Canal+ Sport', 'HD'],
  ['Star 1 (Tamil HD)', 'Star 1 (Tamil)', 'HD'],
  ['[24/7] Friends', '[24/7] Friends', null],
  ['RTL HEVC', 'RTL', 'HEVC'],
  ['FR: 4K', 'FR: 4K', null],
  ['4K HD', '4K', 'HD'],
  ['☆☆', '☆☆', null],
])('takes "%s" for a stream of "%s"', (stream, name, quality) => {
  expect(readChannelName(stream)).toMatchObject({ name, quality });
});

it.each([
  [{ name: 'FR: TF1' }, 'TF1'],
  [{ name: 'US | ESPN' }, 'ESPN'],
  [{ name: '|FR| TF1 HD' }, 'TF1 HD'],
  [{ name: '[UK] BBC One' }, 'BBC One'],
  [{ name: '|FRANCE TV| TF1' }, '|FRANCE TV| TF1'], // too long for a tag
  [{ name: '|FR|' }, '|FR|'],
  [{ name: '[UK] Tom &amp; Ann&#39;s []' }, "Tom & Ann's"],
  [{ name: '[]' }, '[]'],
  [{ name: '|FR| M6 HD', displayName: 'M6' }, 'M6'],
])('shows %j as "%s"', (channel, shown) => expect(channelDisplayName(channel)).toBe(shown));

it('makes look-alike characters plain', () => {
  expect(decodeChannelName('M6 &amp; W9 &#039;Live&#39;')).toBe("M6 & W9 'Live'");
  expect(normaliseChannelText('ᶠᴴᴰ  TF1 Séries')).toBe('fhd tf1 series');
});

it.each([
  ['===== SPORTS =====', true],
  ['--- A ---', true],
  ['###', true],
  ['★★ FR ★★', true],
  ['== FR == Football ====', true],
  ['##### ᴴᴰ Été #####', true],
  ['★ FRANCE ★', false],
  ['★ FR ★', false],
  ['◉◉ SPORTS ◉◉', true],
  ['--TV--', false],
  ['TF1 HD', false],
  ['Canal+ (HD)', false],
  ['*** ONE TWO TEN ***', true],
  ['!! A B', false],
  ['C+ ++', false],
  ['', false],
])('tells that "%s" heads a section: %s', (name, isSeparator) =>
  expect(isSeparatorName(name)).toBe(isSeparator),
);

it('takes a channel renamed to a heading for one', () => {
  expect(isPlaceholderChannel({ name: 'France 2', displayName: '##### ######' })).toBe(true);
  expect(isPlaceholderChannel({ name: 'France 2', displayName: 'Two' })).toBe(false);
});
