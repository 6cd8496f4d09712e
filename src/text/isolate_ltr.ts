const FIRST_DIRECTED = /([\u0590-\u08ff])|[A-Za-z\u00c0-\u024f0-9]/;

/** Names of providers inside of Arabic texts: a Latin one keeps its brackets and numbers where they belong. */
export function isolateLtr(text: string) {
  const first = text.includes('\u2066') ? null : FIRST_DIRECTED.exec(text);
  return first && first[1] === undefined ? `\u2066${text}\u2069` : text;
}
