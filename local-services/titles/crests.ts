/*
 * Draws badges for teams and leagues as SVG content from nothing but the words of a name.
 * `styleOf` turns the words into colours and up to three letters, and both drawing functions build
 * on it, so the same words get the same colours in either. The crest also chooses an outline and a
 * pattern.
 */
import { pick } from '../world.ts';

const KITS = [
  ['#c8102e', '#ffffff'],
  ['#1d428a', '#ffc72c'],
  ['#00704a', '#ffffff'],
  ['#5f259f', '#f5c451'],
  ['#e35205', '#14213d'],
  ['#0085ca', '#ffffff'],
  ['#7a263a', '#8fc7ef'],
  ['#14213d', '#ef476f'],
  ['#00838f', '#ffe08a'],
] as const;
/**
 * The second is a circle: its arc ends .1 beside its start, since SVG leaves out an arc that ends
 * where it began.
 */
const OUTLINES = [
  'M100,8L176,30V100Q172,162 100,192Q28,162 24,100V30Z',
  'M100,10a90,90 0 1 0 .1,0Z',
  'M28,16H172V120Q172,160 100,192Q28,160 28,120Z',
];
/**
 * These span the whole square and rely on the clip path to trim them to the outline.
 */
const PATTERNS = [
  'M44,0h22v200h-22zM89,0h22v200h-22zM134,0h22v200h-22z',
  'M0,30L30,0L200,170L170,200Z',
  'M100,0h100v100h-100zM0,100h100v100h-100z',
  'M0,20L100,64L200,20V48L100,92L0,48ZM0,110L100,154L200,110V138L100,182L0,138Z',
];

/**
 * `words` hold only lower-case letters and digits. Real badges would have to be brought
 * along, so these are monograms.
 */
function styleOf(words: string[]) {
  const seed = [...words.join('')].map((letter) => letter.charCodeAt(0));
  // The salt separates the choices for one name: 1 for the kit, 2 for the outline, 3 for the
  // pattern.
  const choose = <Item>(items: readonly Item[], salt: number) => items[pick(items.length, salt, ...seed)]!;
  // ['north', 'bay', 'rovers', 'club'] becomes NBR after the cut to three, and the single word
  // ['northbay'] becomes NOR.
  const initials = words.length > 1 ? words.map((word) => word.charAt(0)).join('') : words.join('');
  return { choose, kit: choose(KITS, 1), letters: initials.slice(0, 3).toUpperCase() };
}

/** The content of a 200 by 200 drawing. */
export function drawCrest(words: string[]) {
  const { choose, kit, letters } = styleOf(words);
  const outline = choose(OUTLINES, 2);
  return `<clipPath id="crest"><path d="${outline}"/></clipPath>
    <g clip-path="url(#crest)"><rect width="200" height="200" fill="${kit[0]}"/>
    <path d="${choose(PATTERNS, 3)}" fill="${kit[1]}" opacity=".9"/></g>
    <path d="${outline}" fill="none" stroke="#f4f1e8" stroke-width="8" stroke-linejoin="round"/>
    <circle cx="100" cy="96" r="48" fill="${kit[0]}" stroke="#f4f1e8" stroke-width="5"/>
    <text x="100" y="${letters.length > 2 ? 108 : 112}" font-size="${letters.length > 2 ? 34 : 46}" fill="#fff" text-anchor="middle">${letters}</text>`;
}

export function drawLeagueBadge(words: string[]) {
  const { kit, letters } = styleOf(words);
  return `<path d="M100,6L182,53V147L100,194L18,147V53Z" fill="${kit[0]}" stroke="${kit[0]}" stroke-width="10" stroke-linejoin="round"/>
    <path d="M100,30l7,15 16,2 -12,11 3,16 -14,-8 -14,8 3,-16 -12,-11 16,-2z" fill="${kit[1]}"/>
    <text x="100" y="138" font-size="${letters.length > 2 ? 54 : 68}" fill="#fff" text-anchor="middle">${letters}</text>`;
}
