import { BLANK_RUNS } from '../blanks.ts';
import { foldAccents, plainCapitals } from '../plain_letters.ts';

const HAS_OTHER_SCRIPT = /[\u0370-\u06ff]/;

/** Letters that Greek, Russian and Arabic names are often written without, and Arabic digits. */
const foldOtherScripts = (text: string) =>
  text
    .normalize('NFD')
    .replace(/(?<=[\u0370-\u03ffе])[\u0300-\u036f]+|[\u0640\u064b-\u065f\u0670]/g, '')
    .normalize('NFC')
    .replace(/ى/g, 'ي')
    .replace(/ة/g, 'ه')
    .replace(/ς/g, 'σ')
    .replace(/[٠-٩]/g, (digit) => String(digit.charCodeAt(0) - 0x660));

/** Lower case without accents: the text on which channel names are compared and searched. */
export function normaliseChannelText(text: string | null | undefined) {
  const plain = foldAccents(plainCapitals(text ?? ''))
    .toLowerCase()
    .replace(/[‘’ʼ`´]/g, "'")
    .replace(/[–—]/g, '-')
    .replace(BLANK_RUNS, ' ')
    .trim();
  return HAS_OTHER_SCRIPT.test(plain) ? foldOtherScripts(plain) : plain;
}
