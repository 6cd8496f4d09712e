/** Returns a function that replaces characters: `characterMap({ e: 'éè', oe: 'œ' })('cœur né')` is "coeur ne". */
export function characterMap(sources: Readonly<Record<string, string>>) {
  const targets = new Map(
    Object.entries(sources).flatMap(([target, characters]) =>
      [...characters].map((character) => [character, target] as const),
    ),
  );
  const known = new RegExp(`[${[...targets.keys()].join('')}]`, 'g');
  return (text: string) => text.replace(known, (character) => targets.get(character)!);
}
