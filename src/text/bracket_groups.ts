type Marks = '()' | '[]' | '||';

/** The next group between two marks. Searches each character once, however many marks have no end. */
export function findGroup(text: string, [open, close]: Marks, from = 0) {
  const start = text.indexOf(open!, from);
  const end = start < 0 ? -1 : text.indexOf(close!, start + 1) + 1;
  return end > 0 ? { start, end, content: text.slice(start + 1, end - 1) } : null;
}

/** Replaces each group between two marks. `replacement` gets what stands between them, and where the group begins. */
export function replaceGroups(
  text: string,
  marks: Marks,
  replacement: string | ((content: string, start: number) => string),
) {
  const first = findGroup(text, marks);
  if (!first) return text;
  let result = '';
  let done = 0;
  for (let group: typeof first | null = first; group; group = findGroup(text, marks, done)) {
    const { start, end, content } = group;
    result += text.slice(done, start);
    result += typeof replacement === 'string' ? replacement : replacement(content, start);
    done = end;
  }
  return result + text.slice(done);
}
