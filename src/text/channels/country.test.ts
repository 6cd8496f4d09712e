import { expect, it } from 'vitest';
import { countryCodeOf, countryOfChannel, countryOfFile } from './country.ts';

it.each([
  ['uk', 'GB'],
  ['Fr', 'FR'],
  ['The Netherlands', 'NL'],
  ['Netherlands', 'NL'],
  ['España', 'ES'],
  ['Royaume-Uni', 'GB'],
  ['Magyarország', 'HU'],
  ['Germany', 'DE'], // and no former country of that name
  ['AR', 'AR'],
  ['Atlantis', null],
  ['', null],
])('knows the country "%s": %s', (name, code) => expect(countryCodeOf(name)).toBe(code));

it.each([
  // name, group, guide id
  ['|UK| Sky Sports Main Event', 'France', null, 'GB'], // the name before the group
  ['beIN Sports 1', 'FRANCE | SPORTS', 'bein1.es', 'FR'], // the group before the guide id
  ['Eurosport 1', null, ' Eurosport1.DE ', 'DE'],
  ['BBC One', null, 'bbc1.uk', 'GB'],
  ['TF1', null, 'tf1.pt', 'PT'], // the guide id before the channel
  ['Sport TV 1', null, null, 'PT'],
  ['VIP: ᵀSN 4', null, null, 'CA'],
  ['Canal NOS', null, null, 'PT'],
  ['Sky Sport NZ', null, null, 'NZ'],
  ['Sky Sport Bundesliga', null, null, 'DE'],
  ['Cartoons', 'Kids', 'cartoons.xx', null],
  ['HU: RTL', 'Germany', 'rtl.de', 'HU'],
  ['RTS 1', 'Serbia', null, 'RS'],
  ['[RS] France 24', null, null, 'RS'], // a code before a word
  ['Eurosport 1 HD', '24/7 | PL', null, 'PL'],
  ['TVP Polonia', null, null, 'PL'],
  ['VIP: [UK] Sky One', null, null, 'GB'],
  ['RTL', null, 'RTL.hu@SD', 'HU'],
  ['Telefe', null, 'telefe.ar', 'AR'],
  // Places without one country
  ['EX-YU: RTS 1', null, null, null],
  ['RTS 1', 'Balkan', 'rts1.rs', 'RS'],
  ['RTL', 'NORDIC SPORTS', null, null],
  ['AR: Abc', null, null, null],
  ['AR | ESPN', 'EU | Hungary', null, 'HU'],
  // What only looks like a country
  ['Al Jazeera', null, null, null],
  ['TV: Kino', 'SD', null, null],
  ['New Jersey Devils', null, null, null],
  ['24/7 Michael Jordan', null, null, null],
  ['Love Island', null, null, null],
])('finds the country of "%s" in "%s" with guide id "%s": %s', (name, group, epgId, country) => {
  expect(countryOfChannel(name, group, epgId)).toBe(country);
});

it.each([
  ['/guides/epg_ripper_FR1.xml.gz', 'FR'],
  ['/epg-it.xml', 'IT'],
  ['/my_epg.xml', null],
  ['/epg-all-in-one.xml', null],
  ['/de-at-ch.xml', null],
])('knows of which country the guide "%s" is', (path, country) => {
  expect(countryOfFile(path)).toBe(country);
});
