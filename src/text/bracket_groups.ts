type Marks = '()' | '[]' | '||';

/**
 * Replaces each group between two marks, in linear time even when many marks are unclosed. `replacement`
 * receives the inner text and the group's position.
 */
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
