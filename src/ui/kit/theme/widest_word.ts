/*
 * Measures words on one shared canvas context and keeps their widths in a module-wide map,
 * separately for each weight, so a repeated word costs a lookup.
 */
import { dropOldest } from '#core/drop_oldest.ts';

const MOST_WORDS = 5000;
const widths = new Map<string, number>();
let ruler: CanvasRenderingContext2D | null | undefined;

/** The width of a text's widest word, in em. A script without spaces breaks anywhere. */
export const widestWord = (text: string, weight: 500 | 700 | 800) =>
  Math.max(0, ...text.split(/[^\S\u00a0]+|(?<=-)|(?=\p{Ideographic})/u).map((word) => widthOf(word, weight)));

function widthOf(word: string, weight: number) {
  const key = `${weight} ${word}`;
  const known = widths.get(key);
  if (known !== undefined) return known;
  ruler ??= document.createElement('canvas').getContext('2d');
  // This estimate is not stored: five characters count as 3.1 em.
  if (!ruler) return word.length * 0.62;
  // The size of 100px is why the measured width is divided by 100: 62 pixels become 0.62 em.
  ruler.font = `${weight} 100px Inter, "Noto Sans Arabic", sans-serif`;
  const width = ruler.measureText(word).width / 100;
  widths.set(key, width);
  dropOldest(widths, MOST_WORDS);
  return width;
}
