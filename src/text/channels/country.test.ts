import { expect, it } from 'vitest';
import { countryCodeOf, countryOfChannel } from './country.ts';

it.each([
  ['uk', 'GB'],
  ['Fr', 'FR'],
  ['The Netherlands', 'NL'],
  ['Netherlands', 'NL'],
  ['España', 'ES'],
  ['Royaume-Uni', 'GB'],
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
])('finds the country of "%s" in "%s" with guide id "%s": %s', (name, group, epgId, country) => {
  expect(countryOfChannel(name, group, epgId)).toBe(country);
});
