import { expect, it } from 'vitest';
import { decodeGuideTexts } from './guide_texts.ts';

const encode = (text: string) => Buffer.from(text).toString('base64');

it.each([
  ['encoded', [encode('Journal de 20 heures'), encode('TF1')], ['Journal de 20 heures', 'TF1']],
  ['encoded in lines', [`${encode('Ça commence')}\n`], ['Ça commence']],
  ['plain words that are Base64 as well', ['Elle', 'Star', 'Film'], ['Elle', 'Star', 'Film']],
  ['a word beside a sentence', ['Star', 'Un soir à Paris'], ['Star', 'Un soir à Paris']],
  ['Base64 of bytes that are no text', ['/////////////w=='], ['/////////////w==']],
  ['written for web pages', [encode('L&#039;heure &amp; la Ville')], ["L'heure & la Ville"]],
  [
    'coloured',
    ['[COLOR yellow]Alpha [B]News[/B][/COLOR] [HD]', '[COLOR=red]Beta[/COLOR]', '[COLORADO]'],
    ['Alpha News [HD]', 'Beta', '[COLORADO]'],
  ],
  ['nothing', [undefined, ''], ['', '']],
])('reads guide texts: %s', (_, texts, read) => {
  expect(decodeGuideTexts(texts)).toEqual(read);
});
