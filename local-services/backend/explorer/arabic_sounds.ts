/** How Latin letters write the sounds of Arabic ones. Vowels are left out in one script or the other. */
const SOUNDS: Readonly<Record<string, string>> = {
  ب: '[bpv]+',
  ت: '[td]+h?',
  ث: '(?:th|s+)',
  ج: '(?:dj|[jg]+)',
  ح: '(?:kh|[hj])',
  خ: '(?:kh|[hj])',
  د: 'd+',
  ذ: '(?:d+|th)',
  ر: 'r+',
  ز: '[zs]+',
  س: '[sc]+',
  ش: '(?:sh|ch|s+)',
  ص: 's+',
  ض: 'd+',
  ط: 't+',
  ظ: '(?:z+|d+)',
  غ: '(?:gh?|r+)',
  ف: '(?:ph|[fv]+)',
  ق: '[qckg]+',
  ك: '(?:ch|[ckqx]+)',
  ل: 'l+',
  م: 'm+',
  ن: 'n+',
};
const VOWELS = '[aeiouyhw]*';
/** Fewer consonants are found in too many names. */
const FEWEST_SOUNDS = 4;

/**
 * The source of a pattern that finds a name in Latin letters as Arabic writes it: "توم كروز" is "Tom Cruise". Both are
 * `comparableWords`. Undefined for other texts.
 */
export function latinPatternOf(name: string) {
  const sounds = [...name].map((letter) => (letter === ' ' ? ' ?' : (SOUNDS[letter] ?? '')));
  const consonants = sounds.filter((sound) => sound && sound !== ' ?').length;
  return consonants < FEWEST_SOUNDS
    ? undefined
    : `(?<!\\S)${VOWELS}${sounds.filter(Boolean).join(VOWELS)}${VOWELS}(?!\\S)`;
}
