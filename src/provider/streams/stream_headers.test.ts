import { expect, it } from 'vitest';
import { StreamHeaders } from './stream_headers.ts';

const portalHeaders = { 'User-Agent': 'box', Cookie: 'mac=00%3A1A' };

it('gives the login of a portal to its own addresses and those its links lead to, and to no others', () => {
  const headers = new StreamHeaders();
  expect(headers.streamHeadersFor('http://other.example/1')).toBeNull();
  headers.userAgent = 'player';
  headers.setPortal({ address: 'http://portal.example:8080/c/', headers: portalHeaders });
  headers.rememberStreamHeaders('http://stream.example/1', { Cookie: 'own' });
  const agentOnly = { 'User-Agent': 'player' };
  expect(
    [
      'http://portal.example/7.ts',
      'http://stream.example/1',
      'http://stream.example:99/2',
      'http://other.example/1',
      'http://portal.example.evil.example/',
      '',
    ].map((address) => headers.streamHeadersFor(address)),
  ).toEqual([portalHeaders, { ...agentOnly, Cookie: 'own' }, portalHeaders, agentOnly, agentOnly, agentOnly]);

  headers.setPortal(null);
  expect(headers.streamHeadersFor('http://portal.example/7.ts')).toEqual(agentOnly);
});

it('forgets the addresses that were remembered longest ago', () => {
  const headers = new StreamHeaders();
  const remember = (from: number, to: number) => {
    for (let id = from; id <= to; id++) headers.rememberStreamHeaders(`http://a/${id}`, { Cookie: `${id}` });
  };
  remember(1, 256);
  remember(1, 1);
  remember(257, 257);
  expect([1, 2, 3].map((id) => headers.streamHeadersFor(`http://a/${id}`)?.Cookie)).toEqual([
    '1',
    undefined,
    '3',
  ]);
  headers.clearStreamHeaders();
  expect(headers.streamHeadersFor('http://a/1')).toBeNull();
});
