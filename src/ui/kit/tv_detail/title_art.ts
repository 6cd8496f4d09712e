/** They stand beside posters and the violet of the application, so none is grey, ochre or brown, which looks like a fault. */
const PALETTES = [
  ['#B23A2E', '#3A1410'],
  ['#1F7A80', '#0A282C'],
  ['#3A5A8A', '#121C2C'],
  ['#2C6B52', '#0C231B'],
  ['#7A3B7E', '#26112A'],
  ['#2A3E5A', '#0E1622'],
  ['#4B4FB5', '#17193F'],
  ['#4C7396', '#15222E'],
  ['#93405F', '#2E1220'],
] as const;

/** The two colours of the tile that stands in for a missing poster. A title always gets the same ones. */
export function titleArtPalette(title: string) {
  let hash = 0;
  for (let index = 0; index < title.length; index++)
    hash = (hash * 31 + title.charCodeAt(index)) & 0x7fffffff;
  return PALETTES[hash % PALETTES.length]!;
}

export function personInitials(name: string) {
  const [first = [], ...others] = name
    .split(/[^\p{L}\p{N}]+/u)
    .filter(Boolean)
    .map((word) => [...word]);
  return [first[0], others.at(-1)?.[0] ?? first[1]].join('').toUpperCase();
}

/** A dark, muted version of a CSS colour, as a CSS colour. Saturation and lightness are percentages. */
export const deepTint = (colour: string, maxSaturation = 60, lightness = 18) =>
  `hsl(from ${colour} h min(s, ${maxSaturation}) ${lightness})`;
