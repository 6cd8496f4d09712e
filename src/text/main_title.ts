/** Begins at a colon or a dash, at "Part One" and the like, or behind a number, as in "F9 The Fast Saga". */
const SUBTITLE =
  /(?<!\s)(?:\s*:\s+|\s+[-–—]\s+|\s+(?=(?:part|chapter|episode|vol|volume|partie|chapitre|parte|teil)\b)|\s+(?=\p{L})(?<=\p{L}\S*\d\s+))/iu;

/** The title without its subtitle: "Dune" for "Dune: Part One". Returns null when it has none. */
export function mainTitleOf(title: string) {
  const at = title.search(SUBTITLE);
  return at > 0 ? title.slice(0, at) : null;
}
