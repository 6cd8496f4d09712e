import { expect, it } from 'vitest';
import { logLine } from './log_line.ts';

const said = (...things: unknown[]) => logLine('Test', ...things).replace(/^\S+ \[Test\] /, '');

it('tells the time and the part of the application', () => {
  expect(logLine('Player', 'opened after', 12, 'ms')).toMatch(
    /^\d\d:\d\d:\d\d\.\d{3} \[Player\] opened after 12 ms$/,
  );
});

it.each([
  ['http://tv.example:8080/live/anna/s3cret/12.ts', 'http://tv.example:8080/….ts'],
  ['http://tv.example/anna/s3cret/news.m3u8', 'http://tv.example/….m3u8'],
  ['http://tv.example/anna/s3.cret', 'http://tv.example/…'],
  [
    'http://tv.example/player_api.php?username=anna&password=s3cret&action=get_vod_streams',
    'http://tv.example/player_api.php?action=get_vod_streams',
  ],
  ['http://anna:s3cret@tv.example/list.m3u', 'http://tv.example/….m3u'],
  ['http://tv.example/c/load.php?mac=00:1A:79:00:00:01&type=itv', 'http://tv.example/load.php?type=itv'],
  ['cookie: mac=00:1A:79:00:00:01; lang=en', 'cookie: mac=…; lang=en'],
  ["Opening 'https://tv.example/anna/it's/1.ts' for reading", "Opening 'https://tv.example/….ts for reading"],
  [String.raw`{"cmd":"http:\/\/tv.example\/anna\/s3cret\/1.ts"}`, '{"cmd":"http://tv.example/….ts"}'],
  ['link=http%3A%2F%2Ftv.example%2Fanna%2Fs3cret', 'link=…'],
  ['\u001b[2Jgone', '[2Jgone'],
])('says of %s only %s', (text, shown) => expect(said(text)).toBe(shown));

it('shows where an error comes from, but nothing that Node adds to it', () => {
  const error = new Error('broken', { cause: new TypeError('no http://tv.example/anna/s3cret/1') });
  Object.assign(error, { input: 'http://tv.example/anna/s3cret/2' });
  error.stack = `Error: broken\n    at play (http://127.0.0.1:4870/assets/main-a1.js:1:23)\n    at file:///home/k/dist/host/main.js:4:5`;
  const text = said(error);
  expect(text).toContain(`${error.stack}\ncaused by TypeError: no http://tv.example/…\n`);
  expect(text).not.toContain('s3cret');
});
