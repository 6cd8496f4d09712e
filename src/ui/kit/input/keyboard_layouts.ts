/** The actions of keys that do not type text. */
export type KeyAction =
  | 'shift'
  | 'symbols'
  | 'accents'
  | 'letters'
  | 'alphabet'
  | 'caretLeft'
  | 'caretRight'
  | 'space'
  | 'backspace'
  | 'submit';
export type KeyboardKey = { text: string; width: number } | { action: KeyAction; width: number };

export type KeyboardType = 'text' | 'address' | 'email' | 'number';
export type KeyboardPage = 'letters' | 'symbols' | 'accents';

const DIGITS = '1234567890';
const LETTERS: Record<string, readonly string[]> = {
  en: ['qwertyuiop', 'asdfghjkl', 'zxcvbnm'],
  fr: ['azertyuiop', 'qsdfghjklm', "wxcvbn'"],
  es: ['qwertyuiop', 'asdfghjklñ', 'zxcvbnm'],
  pt: ['qwertyuiop', 'asdfghjklç', 'zxcvbnm'],
  ar: ['ضصثقفغعهخحجد', 'شسيبلاتنمكطذ', 'ئءؤرىةوزظأإآ'],
};
const SYMBOLS = ['@#$%&*-_=+', '!?.,:;\'"/\\', '()[]{}<>|~', '^`€£§°«»¿¡'];
const ACCENTS = ['éèêëàâäáãå', 'çñîïíìôöóõ', 'ùûüúœæÿßøł'];
const EXTRAS: Partial<Record<KeyboardType, readonly string[]>> = {
  address: ['http://', 'https://', '.', '/', ':', '-', '_', '.com'],
  email: ['@', '.', '-', '_', '.com'],
};

const keysOf = (text: string): KeyboardKey[] => [...text].map((character) => ({ text: character, width: 1 }));
const act = (action: KeyAction, width = 1.5): KeyboardKey => ({ action, width });

/**
 * The rows of keys, the first at the top. `isArabic` chooses between the two alphabets of an Arabic viewer.
 */
export function keyboardRows({
  language,
  type,
  page,
  isArabic,
}: {
  language: string;
  type: KeyboardType;
  page: KeyboardPage;
  isArabic: boolean;
}): KeyboardKey[][] {
  if (type === 'number')
    return [
      ...['123', '456', '789'].map(keysOf),
      [act('backspace', 1), { text: '0', width: 1 }, act('submit', 1)],
    ];
  const bare = language.split('-')[0]!;
  const letters = (isArabic ? LETTERS.ar : (LETTERS[bare] ?? LETTERS.en))!;
  const rows = {
    letters: [DIGITS, ...letters],
    symbols: SYMBOLS,
    accents: [DIGITS, ...ACCENTS],
  }[page].map(keysOf);
  if (page === 'letters' && !isArabic) rows.at(-1)!.unshift(act('shift'));
  rows.at(-1)!.push(act('backspace'));
  const extras = EXTRAS[type]?.map((text) => ({ text, width: text.length > 3 ? 2 : 1 }));
  return [
    ...rows,
    ...(extras ? [extras] : []),
    [
      act(page === 'symbols' ? 'letters' : 'symbols'),
      // This key has the same position in both alphabets, so pressing it twice switches back.
      ...(bare === 'ar' ? [act('alphabet', 1)] : []),
      ...(isArabic ? [] : [act(page === 'accents' ? 'letters' : 'accents', 1)]),
      act('space', 3),
      act('caretLeft', 1),
      act('caretRight', 1),
      act('submit', 2),
    ],
  ];
}

export interface KeyPlace {
  row: number;
  column: number;
}

/** Returns the key that an arrow moves to. Rows are centred and wrap around horizontally. */
export function nextKey(
  rows: readonly (readonly KeyboardKey[])[],
  { row, column }: KeyPlace,
  direction: 'up' | 'right' | 'down' | 'left',
): KeyPlace {
  if (direction === 'left' || direction === 'right') {
    const { length } = rows[row]!;
    return { row, column: (column + (direction === 'right' ? 1 : length - 1)) % length };
  }
  const next = rows[row + (direction === 'down' ? 1 : -1)];
  if (!next) return { row, column };
  const from = middles(rows[row]!)[column]!;
  const distances = middles(next).map((middle) => Math.abs(middle - from));
  return { row: rows.indexOf(next), column: distances.indexOf(Math.min(...distances)) };
}

/** Returns each key's centre, relative to the centre of its row. */
function middles(keys: readonly KeyboardKey[]) {
  let edge = -keys.reduce((sum, { width }) => sum + width, 0) / 2;
  return keys.map(({ width }) => {
    edge += width;
    return edge - width / 2;
  });
}
