/** A word cut out of a long text keeps all of it in memory. This one does not. */
export const ownText = (word: string): string => JSON.parse(JSON.stringify(word));
