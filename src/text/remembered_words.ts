const MOST_REMEMBERED = 20_000;

/** Words repeat all over a list: reading each one once nearly halves the time that its names take. */
export function rememberWords<Meaning>(read: (word: string) => Meaning) {
  const known = new Map<string, Meaning>();
  return (word: string) => {
    let meaning = known.get(word);
    if (meaning === undefined) {
      meaning = read(word);
      if (known.size >= MOST_REMEMBERED) known.clear();
      known.set(word, meaning);
    }
    return meaning;
  };
}
