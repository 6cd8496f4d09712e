import { comparableWords } from './plain_letters.ts';

/** "French Kiss" contains the name "Kiss". */
export const containsName = (title: string, name: string) =>
  ` ${comparableWords(title)} `.includes(` ${comparableWords(name)} `);
