type Marks = '()' | '[]' | '||';

/** Finds the next group between two marks, in linear time even when many marks are unclosed. */
export function findGroup(text: string, [open, close]: Marks, from = 0) {
  const start = text.indexOf(open!, from);
  const end = start < 0 ? -1 : text.indexOf(close!, start + 1) + 1;
  return end > 0 ? { start, end, content: text.slice(start + 1, end - 1) } : null;
}

/** Replaces each group between two marks. `replacement` receives the inner text and the group's position. */
export function replaceGroups(
  text: string,
  [open, close]: Marks,
  replacement: string | ((content: string, start: number) => string),
) {
  let result = '';
  let done = 0;
  for (;;) {
    const start = text.indexOf(open!, done);
    const end = start < 0 ? -1 : text.indexOf(close!, start + 1);
    if (end < 0) return done === 0 ? text : result + text.slice(done);
    result += text.slice(done, start);
    result += typeof replacement === 'string' ? replacement : replacement(text.slice(start + 1, end), start);
    done = end + 1;
  }
}
