import { expect, it } from 'vitest';
import { maskAddress, maskAddresses } from './mask_address.ts';

it.each([
  ['http://tv.example:8080/live/anna/s3cret/12.ts', 'http://tv.example:8080/live/***/***/12.ts'],
  ['http://tv.example/anna/s3cret/12', 'http://tv.example/***/***/12'],
  ['http://tv.example/804417/s3cret/12', 'http://tv.example/***/***/12'],
  ['http://tv.example/box/live/anna/s3cret/12.ts', 'http://tv.example/box/live/***/***/12.ts'],
  ['http://tv.example/movie/anna/s3cret/7.mkv', 'http://tv.example/movie/***/***/7.mkv'],
  [
    'http://tv.example/timeshift/anna/s3cret/60/2026-01-02:20-00/12.ts',
    'http://tv.example/timeshift/***/***/60/2026-01-02:20-00/12.ts',
  ],
  [
    'http://tv.example/player_api.php?username=anna&password=s3cret&action=get_vod_streams',
    'http://tv.example/player_api.php?username=***&password=***&action=get_vod_streams',
  ],
  ['http://anna:s3cret@tv.example/list.m3u', 'http://***@tv.example/list.m3u'],
  [
    'http://tv.example/load.php?mac=00:1A:79:00:00:01&type=itv',
    'http://tv.example/load.php?mac=***&type=itv',
  ],
  ['https://tv.example/play/aGVsbG8tMTIzNDU2Nzg5MA==x/ts', 'https://tv.example/play/***/ts'],
  ['https://films.example/3/movie/550?api_key=k3y', 'https://films.example/3/movie/550?api_key=***'],
  ['https://api.example/api/playlists/12', 'https://api.example/api/playlists/12'],
  [
    'https://api.example/api/playlists/0f8fad5b-d9cb-469f-a165-70867728950e/films',
    'https://api.example/api/playlists/0f8fad5b-d9cb-469f-a165-70867728950e/films',
  ],
  ['anna:s3cret', '***'],
])('masks %s', (address, masked) => expect(maskAddress(address)).toBe(masked));

it('masks the addresses in a sentence', () =>
  expect(maskAddresses(`asked "http://a.example/x?token=it's" twice`)).toBe(
    'asked "http://a.example/x?token=***" twice',
  ));
