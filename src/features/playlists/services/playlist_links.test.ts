import { expect, it } from 'vitest';
import { precheckLink } from './diagnosis/precheck_link.ts';
import { readPastedText } from './pasted_text.ts';
import { extractFirstLink, freePlaylistName, parseXtreamLink } from './playlist_links.ts';

const login = 'username=ann&password=b%20c';
it.each([
  [`http://TV.example:8080/get.php?${login}&type=m3u_plus`, 'http://tv.example:8080'],
  [`tv.example/sub/path/Player_API.php?${login}`, 'http://tv.example/sub/path'],
  [`https://tv.example/some/list?${login}`, 'https://tv.example'],
  ['http://tv.example/get.php?username=ann&password=%20', null],
  [`ftp://tv.example/get.php?${login}`, null],
  ['http://tv.example/list.m3u', null],
])('finds the server of %s', (link, baseUrl) =>
  expect(parseXtreamLink(link)).toEqual(baseUrl && { baseUrl, username: 'ann', password: 'b c' }),
);

it.each([
  ['Voici (http://a.example/x.m3u), bonne soirée.', 'http://a.example/x.m3u'],
  ['« HTTPS://a.example/get.php?a=b&c=d. »', 'HTTPS://a.example/get.php?a=b&c=d'],
  ['no link at all', null],
])('takes the link out of "%s"', (text, link) => expect(extractFirstLink(text)).toBe(link));

it('finds the whole login in a link that an e-mail has broken in two', () => {
  const link = 'http://tv.example:8080/get.php?username=ann&password=S3cret&type=m3u_plus&output=ts';
  const places = Array.from(
    { length: link.lastIndexOf('&') - link.indexOf('tv.') },
    (_, at) => at + link.indexOf('tv.'),
  );
  for (const at of places)
    expect(readPastedText(`Hi!\n${link.slice(0, at)}\n${link.slice(at)}\nEnjoy`)?.login).toEqual({
      baseUrl: 'http://tv.example:8080',
      username: 'ann',
      password: 'S3cret',
    });
  expect(extractFirstLink('http://a.example/x\nhttp://b.example/y?a=b&c=d')).toBe('http://a.example/x');
});

it('numbers names that are taken', () => {
  const taken = [{ name: ' my LIST' }, { name: 'My list 2' }];
  expect(freePlaylistName('My list', taken)).toBe('My list 3');
});

it.each([
  ['ftp://tv.example/x', 'scheme'],
  ['http://https://tv.example/x', 'scheme'],
  ['http//tv.example/x', 'scheme'],
  ['http://www', 'scheme'],
  ['http://', 'no_host'],
  ['tv example', 'malformed'],
  ['https://play.google.com/store/apps', 'store'],
  ['/home/anna/list.m3u', 'file'],
  ['~/list.m3u', 'file'],
  ['C:\\TV\\list.m3u', 'file'],
  ['file:///home/anna/list.m3u', 'file'],
  ['https://www.youtube.com/watch?v=1', 'store'],
  ['https://notyoutube.com/watch', undefined],
  ['https://t.me/files/list.M3U8', undefined],
  ['tv.example:8080', undefined],
  ['', undefined],
])('sees without asking what is wrong with "%s"', (link, code) =>
  expect(precheckLink('m3u', link)?.code).toBe(code),
);
