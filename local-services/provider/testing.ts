/**
 * Lines of a digit that are lit: top, the upper and lower right, bottom, the lower and upper left, middle.
 */
const DIGITS = new Map(
  [
    '1111110',
    '0110000',
    '1101101',
    '1111001',
    '0110011',
    '1011011',
    '1011111',
    '1110000',
    '1111111',
    '1111011',
  ].map((lines, digit) => [lines, String(digit)]),
);

/**
 * The time that stands in a picture of our channels and films, "14:30:00": proof of what is really being
 * shown. The picture may be drawn smaller or larger than the film.
 */
export function readClock(
  { width, height }: { width: number; height: number },
  brightness: (x: number, y: number) => number,
  filmHeight = height,
) {
  // The strip takes the last eighth of the film's blocks.
  const firstRow = Math.floor((Math.ceil(filmHeight / 16) * 7 + 4) / 8);
  const space = 1 - (firstRow * 16) / filmHeight;
  const digit = space * 0.5 * height;
  const step = digit * 0.75;
  const [left, top] = [width * 0.96 - 8 * step, height * (1 - space * 0.75)];
  const line = digit * 0.065;
  const [right, middle, bottom] = [digit * 0.55 - line, digit / 2, digit - line];
  const points = [
    ...[
      [right / 2, line],
      [right, digit / 4],
      [right, digit * 0.75],
      [right / 2, bottom],
    ],
    ...[
      [line, digit * 0.75],
      [line, digit / 4],
      [right / 2, middle],
    ],
  ] as [number, number][];
  const digits = [0, 1, 3, 4, 6, 7].map((place) => {
    const isLit = ([x, y]: [number, number]) =>
      brightness(Math.round(left + place * step + x), Math.round(top + y)) > 128;
    return DIGITS.get(points.map((point) => (isLit(point) ? '1' : '0')).join('')) ?? '?';
  });
  return digits.join('').replace(/(..)(?=.)/g, '$1:');
}
