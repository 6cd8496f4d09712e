/**
 * Replaces the groups that `pattern` finds, each of which ends with `close`. What follows the last `close` cannot hold
 * one and is left out of the search: thousands of opening brackets without an end would else take seconds.
 */
export function replaceGroups(
  text: string,
  close: ')' | ']' | '|',
  pattern: RegExp,
  replacement: (group: string, content: string, offset: number) => string,
) {
  const end = text.lastIndexOf(close) + 1;
  return end === 0 ? text : text.slice(0, end).replace(pattern, replacement) + text.slice(end);
}
