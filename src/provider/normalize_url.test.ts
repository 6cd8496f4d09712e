import { expect, it } from 'vitest';
import { normalizeUrl } from './normalize_url.ts';

it.each([
  [' tv.example:8080/c ', 'http://tv.example:8080/c'],
  ['HTTP://h', 'HTTP://h'],
  ['ftp://h', 'ftp://h'],
  ['  ', ''],
])('takes "%s" for "%s"', (typed, address) => expect(normalizeUrl(typed)).toBe(address));
