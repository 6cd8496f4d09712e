import { expect, it } from 'vitest';
import { readPhoneInput } from './phone_input.ts';

const LINK = 'http://tv.example:8080/get.php?username=ada&password=secret';
const ACCOUNT = { type: 'xtream', link: 'http://tv.example:8080', username: 'ada', password: 'secret' };

it.each([
  [{ text: `Your access: ${LINK}. Enjoy!` }, ACCOUNT],
  [{ host: LINK, username: 'other', password: 'other' }, ACCOUNT],
  [
    { host: 'tv.example:8080', username: ' ada ', password: 'secret ' },
    { ...ACCOUNT, password: 'secret ' },
  ],
  [
    { text: 'Portal http://tv.example/c/ MAC 00:1A:79:00:00:01' },
    { type: 'macPortal', link: 'http://tv.example/c/', macAddress: '00:1A:79:00:00:01' },
  ],
  [{ text: 'tv. example/list' }, { type: 'm3u', link: 'http://tv.example/list' }],
  [
    { host: 'tv.example', username: 'ada' },
    { type: 'xtream', link: 'http://tv.example', username: '' },
  ],
])('reads %j', (payload, draft) => expect(readPhoneInput(payload)).toMatchObject(draft));

it.each([{}, { text: 'hello there' }, { username: 'ada', password: 'secret' }])(
  'finds no address in %j',
  (payload) => expect(readPhoneInput(payload)).toBeNull(),
);
