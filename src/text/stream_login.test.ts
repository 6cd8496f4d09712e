import { expect, it } from 'vitest';
import { isAccountFull, streamLogin } from './stream_login.ts';

it.each([
  ['http://tv.example:8080/movie/ann/s%20c/7.mkv', 'http://tv.example:8080', 'ann', 's c'],
  ['http://tv.example/panel/series/ann/100%/7.mkv?x=1', 'http://tv.example/panel', 'ann', '100%'],
  ['https://tv.example/live/ann/secret/7.ts', 'https://tv.example', 'ann', 'secret'],
  ['http://tv.example/live/ann//7.ts', 'http://tv.example', 'ann', ''],
  ['http://tv.example/ann/secret/7', 'http://tv.example', 'ann', 'secret'],
  ['http://tv.example/ann/secret/7.m3u8', 'http://tv.example', 'ann', 'secret'],
])('finds the account of %s', (address, url, username, password) => {
  expect(streamLogin(address)).toEqual({ url, username, password });
});

it.each([
  'http://tv.example/films/dune.mkv',
  'http://tv.example/news/hd/index.m3u8',
  'rtmp://h/live/a/b/1',
  'x',
])('finds none in %s', (address) => {
  expect(streamLogin(address)).toBeNull();
});

it.each([
  [{ active_cons: '1', max_connections: '1' }, true],
  [{ active_cons: 1, max_connections: '2' }, false],
  [{ active_cons: '3', max_connections: '0' }, false], // has no limit
  [{ active_cons: null, max_connections: '1' }, null],
  [{ auth: 0 }, null],
])('reads from %j whether the account is full', (account, isFull) => {
  expect(isAccountFull({ user_info: account })).toBe(isFull);
});
