import { expect, it } from 'vitest';
import { isDirectCommand, normalizePortalCommand } from './portal_command.ts';

it.each([
  // command, address, whether it can be played as it stands
  ['ffmpeg http://tv.example:80/a/1.ts', 'http://tv.example:80/a/1.ts', true],
  ['  FFRT3   https://tv.example/1 ', 'https://tv.example/1', true],
  ['ffrt4://tv.example/1.ts', 'http://tv.example/1.ts', true],
  ['auto rtmp://tv.example/live/1', 'rtmp://tv.example/live/1', false],
  ['udp://@239.0.0.1:1234', 'udp://@239.0.0.1:1234', false],
  ['ffmpeg http://127.0.0.1:88/http://tv.example/1.ts', 'http://tv.example/1.ts', false],
  ['ffmpeg http://tv.example/go?to=http://b.example/1', 'http://tv.example/go?to=http://b.example/1', true],
  ['ffrt http://localhost/ch/12_?a=1', 'http://portal.example:8080/ch/12_?a=1', false],
  ['player http://tv.example/1.ts', 'http://tv.example/1.ts', false],
  // Commands that a player would treat as a local file or as one of its pseudo-protocols.
  ['edl://x/http://a.example/1,http://b.example/2', 'http://a.example/1,http://b.example/2', false],
  ['file:///etc/passwd', null, false],
  ['ffmpeg', null, false],
  ['http://', null, false],
])('finds the address in "%s"', (command, address, isDirect) => {
  expect(normalizePortalCommand(command, 'http://portal.example:8080/c/')).toBe(address);
  expect(isDirectCommand(command)).toBe(isDirect);
});

it('needs the portal for an address on the box', () =>
  expect(normalizePortalCommand('http://0.0.0.0/1', '')).toBeNull());
