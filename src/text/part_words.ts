export const PART_WORDS =
  'part|chapter|episode|vol|volume|partie|chapitre|parte|capitulo|capitolo|episodio|teil|kapitel|الجزء';
/** Of the parts 1, 2 and 3, as they are written beside "part". */
const ORDINALS = [
  'one|premiere|primera|primeira|uno|um|erster|الاول',
  'two|deuxieme|seconde|segunda|dos|dois|zweiter|الثاني',
  'three|troisieme|tercera|terceira|tres|dritter|الثالث',
];
const WRITTEN_PARTS = ORDINALS.map(
  (words) =>
    new RegExp(`(?<!\\p{L})(?:(?:${PART_WORDS}) (?:${words})|(?:${words}) (?:${PART_WORDS}))(?!\\p{L})`, 'u'),
);
const NUMBERED_PART = new RegExp(`(?<=[\\p{L}\\p{N}] )(?:${PART_WORDS})(?= \\d)`, 'u');

/** Writes "deuxieme partie" and "kapitel 2" as "part 2". Takes a `titleMatchKey`. */
export const withPlainParts = (words: string) =>
  WRITTEN_PARTS.reduce((text, written, at) => text.replace(written, `part ${at + 1}`), words).replace(
    NUMBERED_PART,
    'part',
  );
