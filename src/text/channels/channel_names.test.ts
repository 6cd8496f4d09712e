/*
 * Checks with sample names how provider spellings are turned into keys, a stream's name and
 * quality, and the text shown to viewers. The first table runs one name through three key
 * functions side by side, because they treat the same characters differently. The later tests take
 * one reader at a time and end with names that head a section of a list. The cases share no state,
 * so they can run in any order.
 */
import { expect, it } from 'vitest';
import { channelMatchKey } from './match_key.ts';
import { normaliseChannelText } from './match_text.ts';
import { readChannelName } from './provider_name.ts';
import { channelSearchKey, channelSearchKeys } from './sent_key.ts';
import { isPlaceholderChannel, isSeparatorName } from './separator_names.ts';
import { channelDisplayName } from './shown_name.ts';
import { favouriteKey } from './stored_key.ts';

// The match key writes Cyrillic as Latin, so "Матч 1" gives "match 1", while the search key keeps
// just "1". "canal+ france" loses its country word for matching but keeps it in the favourite key.
// "FHD" names no channel and leaves three empty keys.
it.each([
  // name, favourite key, search key, match key
  ['TF1 FHD', 'tf1', 'tf1', 'tf 1'],
  ['|FR| TF1 FHD (Backup) ★', 'fr tf1 () ★', 'tf1 backup', 'tf 1'],
  ['FR: Canal+ HD', 'fr: canal+', 'canal', 'canal+'],
  ['Canal Plus', 'canal plus', 'canal', 'canal+'],
  ['canal+ france', 'canal+ france', 'canal', 'canal+'],
  ['SAT.1', 'sat.1', 'sat 1', 'sat 1'],
  ['Матч 1', 'матч 1', '1', 'match 1'],
  ['EX-YU: RTS 1', 'ex yu: rts 1', 'yu rts 1', 'rts 1'],
  ['FHD', '', '', ''],
])('has a key of "%s" for each purpose', (name, favourite, search, match) => {
  expect([favouriteKey({ name }), channelSearchKey(name), channelMatchKey(name)]).toEqual([
    favourite,
    search,
    match,
  ]);
});

it('lets the backend name no channel whose letters its key has lost', () => {
  // The search key would be a bare "1", which says nothing of the channel, so the list is empty.
  expect(channelSearchKeys({ name: 'Матч 1' })).toEqual([]);
  // "\0" in a former name stands for the current one, hence "tf1 raw". The order counts as well:
  // the former name's key comes first.
  expect(channelSearchKeys({ name: 'TF1', formerNames: ['\0 RAW'] })).toEqual(['tf1 raw', 'tf1']);
});

// Position decides whether a mark is a quality. "HD SKY NEWS" keeps its leading "HD" and has no
// quality, and "4K HD" loses just the last mark, since a name must remain. With "HD 4ᴋ" both go
// and the better one is reported.
it.each([
  ['ONE HD MUSIC FHD', 'ONE HD MUSIC', 'FHD'],
  ['HEVC FHD SKY NEWS', 'SKY NEWS', 'FHD'],
  ['UK: HEVC HD SKY NEWS', 'UK: SKY NEWS', 'HD'],
  ['HD SKY NEWS', 'HD SKY NEWS', null],
  ['1080p 24', '1080p 24', null],
  ['beIN SPORTS HD 1', 'beIN SPORTS 1', 'HD'],
  ['FR | M6 | HD', 'FR | M6', 'HD'],
  ['|FR-HD| TF1', '|FR| TF1', 'HD'],
  ['🇫🇷 TF1ᴴᴰ', '|FR| TF1', 'HD'],
  ['🇫🇷 | TF1', '|FR| TF1', null],
  ['⭐FR⭐ TF1 HD (Yedek)', '|FR| TF1', 'HD'],
  ['Canal + HD', 'CANAL+', 'HD'],
  ['PL| TVN ᴴᴰ ᵛⁱᵖ ᴾᴸ', 'PL| TVN', 'HD'],
  ['Film\u200b 4 ⁺¹ FHD 50', 'Film 4 +1', 'FHD'],
  ['TF1|HD', 'TF1', 'HD'],
  ['RTL HD 50', 'RTL', 'HD'],
  ['beIN SPORTS HD1', 'beIN SPORTS 1', 'HD'],
  ['Canal+_Sport-HD', 'Canal+ Sport', 'HD'],
  ['Star 1 (Tamil HD)', 'Star 1 (Tamil)', 'HD'],
  ['TF1 FHD (VIP) (Multi Audio)', 'TF1', 'FHD'],
  ['[24/7] Friends', '[24/7] Friends', null],
  ['DE ▎ARTE HD 4ᴋ ◉ rec', 'DE |ARTE', '4K'],
  ['UK | BBC ONE HD ◉ LONDON', 'UK | BBC ONE | LONDON', 'HD'],
  ['|.UK.FHD| SKY ONE FHD', '|UK| SKY ONE', 'FHD'],
  ['FR: RMC SPORT 1 4K+', 'FR: RMC SPORT 1', '4K'],
  ['TF1 FHD VIP', 'TF1', 'FHD'],
  ['MBC DRAMA + HD', 'MBC DRAMA +', 'HD'],
  ['RTL HEVC', 'RTL', 'HEVC'],
  ['STAR PLUS SD Low Net', 'STAR PLUS', 'SD'],
  ['IN; BIG MAGIC', 'IN: BIG MAGIC', null],
  ['Nova TVʰᵈ', 'Nova TV', 'HD'],
  ['Arena Sport 1 ᶠʰᵈ', 'Arena Sport 1', 'FHD'],
  ['FR: 4K', 'FR: 4K', null],
  ['4K HD', '4K', 'HD'],
  ['☆☆', '☆☆', null],
])('takes "%s" for a stream of "%s"', (stream, name, quality) => {
  expect(readChannelName(stream)).toMatchObject({ name, quality });
});

// Unlike the stream's name above, the shown one keeps its quality: "|FR| TF1 HD" becomes "TF1 HD".
// "NFL" is no country, so it stays, and a name of nothing but a tag shows the tag's text.
it.each([
  [{ name: 'FR: TF1' }, 'TF1'],
  [{ name: 'US | ESPN' }, 'ESPN'],
  [{ name: 'ALB | TOP CHANNEL' }, 'TOP CHANNEL'],
  [{ name: 'GERMANY: VOX' }, 'VOX'],
  [{ name: 'IN-HINDI: STAR PLUS' }, 'STAR PLUS'],
  [{ name: 'NFL | 1' }, 'NFL | 1'],
  [{ name: 'EU | (FR) TF1' }, 'TF1'],
  [{ name: '|FR| TF1 HD' }, 'TF1 HD'],
  [{ name: '[UK] BBC One' }, 'BBC One'],
  [{ name: 'SAT.1 (DE)' }, 'SAT.1'],
  [{ name: 'TF1 [FR]' }, 'TF1'],
  [{ name: '|FRANCE TV| TF1' }, 'FRANCE TV | TF1'], // too long for a tag
  [{ name: '|FR|' }, 'FR'],
  [{ name: '[UK] Tom &amp; Ann&#39;s []' }, "Tom & Ann's"],
  [{ name: '[]' }, '[]'],
  [{ name: '|FR| M6 HD', displayName: 'M6' }, 'M6'],
])('shows %j as "%s"', (channel, shown) => expect(channelDisplayName(channel)).toBe(shown));

it('makes look-alike characters plain', () => {
  expect(readChannelName('M6 &amp; W9 &#039;Live&#39;').name).toBe("M6 & W9 'Live'");
  expect(normaliseChannelText('ᶠᴴᴰ  TF1 Séries')).toBe('fhd tf1 series');
});

// One mark on either side is not enough: "★ FR ★" is a channel, "★★ FR ★★" a heading.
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
  // The heading stands in the display name alone, so that name must be looked at even though
  // "France 2" is an ordinary channel.
  expect(isPlaceholderChannel({ name: 'France 2', displayName: '##### ######' })).toBe(true);
  expect(isPlaceholderChannel({ name: 'France 2', displayName: 'Two' })).toBe(false);
});
