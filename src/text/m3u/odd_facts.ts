const ATTRIBUTE = /\s(?<name>tvg-[\w-]+|group-title|logo|catchup[\w-]*|timeshift|[a-z]+-[a-z-]+)=/gi;
/** In 'L'Équipe' only the last quote ends the value. */
const QUOTED = /^(["'])(.*?)\1(?=\s|,|$)/;

/**
 * Parses an #EXTINF line whose attributes have single quotes, no quotes or only one: `tvg-id=one group-title='News',One`.
 */
export function readOddFacts(line: string) {
  const attributes = [...line.matchAll(ATTRIBUTE)];
  const values = new Map<string, string>();
  let end = 0;
  for (const [at, { 0: start, index, groups }] of attributes.entries()) {
    const from = index + start.length;
    const rest = line.slice(from, attributes[at + 1]?.index);
    const quoted = QUOTED.exec(rest);
    // Without its second quote, the last value ends where the title begins.
    const bare = at + 1 < attributes.length ? rest : rest.split(',', 1)[0]!;
    end = from + (quoted?.[0] ?? bare).length;
    const name = groups!.name!.toLowerCase();
    if (!values.has(name)) values.set(name, quoted?.[2] ?? bare.replace(/^["']|["']\s*$/g, ''));
  }
  const comma = line.indexOf(',', end);
  return { values, title: comma < 0 ? '' : line.slice(comma + 1) };
}
