import { expect, it } from 'vitest';
import { foldAccents, plainCapitals, unifyDividers } from './plain_letters.ts';

it.each([
  ['TF1 ᴴᴰ', 'TF1 HD'],
  ['TF1ᴴᴰ', 'TF1 HD'],
  ['Dune ⁴ᴷ', 'Dune 4K'],
  ['Dune 4ᴷ', 'Dune 4K'],
  ['Dune ᴜʜᴅ ʰᵉᵛᶜ ¹⁰⁸⁰ᵖ', 'Dune UHD HEVC 1080P'],
  ['Fʀᴀɴᴄᴇ 2', 'FRANCE 2'],
  ['ＨＤ 𝗙𝗥 🄳🄴', 'HD FR DE'],
  // These belong to the title.
  ['Alien³', 'Alien³'],
  ['La 7ᵉ Compagnie', 'La 7ᵉ Compagnie'],
  ['Été 日本', 'Été 日本'],
])('writes the letters of "%s" plainly', (name, plain) => expect(plainCapitals(name)).toBe(plain));

it.each([
  ['┃FR┃ Dune', '|FR| Dune'],
  ['FR ✪ Dune', 'FR | Dune'],
  ['★ FR ★ Dune', '| FR | Dune'],
  ['EN • Dune', 'EN | Dune'],
  ['🇫🇷 Dune', '|FR| Dune'],
  ['WALL•E', 'WALL•E'],
])('writes the dividers of "%s" as bars', (name, plain) => expect(unifyDividers(name)).toBe(plain));

it.each([
  ['Amélie, Ștefan, Żółć, Őrült, Příběh', 'Amelie, Stefan, Zolc, Orult, Pribeh'],
  ['Ertuğrul IŞIK İstanbul ılık', 'Ertugrul ISIK Istanbul ilik'],
  ['Cœur Smørrebrød Straße Ægir', 'Coeur Smorrebrod Strasse AEgir'],
  ['Ame\u0301lie', 'Amelie'],
  ['كثيب Брат й 東京', 'كثيب Брат й 東京'],
])('folds "%s"', (name, plain) => expect(foldAccents(name)).toBe(plain));
