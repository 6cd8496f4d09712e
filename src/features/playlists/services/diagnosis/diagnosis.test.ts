import { beforeEach, expect, it, vi } from 'vitest';
import { Failure, type HttpRequest } from '#platform/contract.ts';
import { KnownPlayers } from '#text/provider_agents.ts';
import type { PlaylistType } from '../playlist.ts';
import { checkXtreamAccount } from './account_check.ts';
import { localizedDiagnosisMessage } from './diagnosis_message.ts';
import { PlaylistLinkDiagnosis } from './link_diagnosis.ts';
import { diagnosisSummary } from './link_diagnosis_result.ts';
import { classifyProbeResponse } from './read_probe.ts';

interface Answer {
  status?: number;
  body?: string | Buffer<ArrayBuffer>;
  headers?: [string, string][];
  lateMs?: number;
  failure?: ConstructorParameters<typeof Failure>[0];
}

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-01') }));

/** A provider that gives these answers one after the other, the last one for ever. */
function open(...answers: Answer[]) {
  const requests: HttpRequest[] = [];
  const http = {
    async request(question: HttpRequest, signal?: AbortSignal) {
      const {
        status = 200,
        body = '',
        headers = [],
        lateMs = 0,
        failure,
      } = answers[Math.min(requests.push(question), answers.length) - 1]!;
      if (lateMs)
        await new Promise((resolve, reject) => {
          setTimeout(resolve, lateMs);
          signal?.addEventListener('abort', () => reject(new Failure('aborted')));
        });
      if (failure) throw new Failure(failure);
      return { status, address: question.address, headers, body: new Blob([body]).stream() };
    },
    lookUp: async (name: string) => (name.endsWith('.known') ? ['192.0.2.1'] : []),
  };
  const diagnosis = (reference = 'reference.known') =>
    new PlaylistLinkDiagnosis({ http, referenceHosts: [reference] });
  return { requests, http, diagnosis };
}
const link = (type: PlaylistType, url = 'http://tv.example/list') => ({
  type,
  url,
  username: 'ann',
  password: 'secret',
});
async function inTime<Result>(work: Promise<Result>) {
  await vi.advanceTimersByTimeAsync(20_000);
  return work;
}

const page = { 'content-type': 'text/html' };
const account = (facts: object) => JSON.stringify({ user_info: facts, server_info: {} });
it.each<[PlaylistType, number, string, string, Record<string, string>?]>([
  ['m3u', 200, '\ufeff#EXTM3U\n#EXTINF:-1,News\n', 'ok_on_device:m3u'],
  ['m3u', 200, '\ufeff#EXTM3U\n\n', 'not_a_playlist:no_entries'],
  ['m3u', 200, '#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=800000\nlow.m3u8\n', 'not_a_playlist:stream'],
  ['m3u', 200, '#EXTM3U\n#EXT-X-TARGETDURATION:4\n#EXTINF:4,\n1.ts\n', 'not_a_playlist:stream'],
  ['m3u', 200, 'hello', 'not_a_playlist:not_m3u'],
  ['m3u', 200, '<p>Welcome', 'not_a_playlist:html', page],
  ['m3u', 404, '<html>', 'not_a_playlist:http_404', page],
  ['m3u', 403, '', 'bot_checkpoint:http_403', { 'cf-mitigated': 'challenge' }],
  ['m3u', 200, '<title>Just a moment...', 'bot_checkpoint:challenge'],
  ['m3u', 403, 'Your line has EXPIRED', 'expired:http_403'],
  ['m3u', 400, 'Invalid username', 'credentials_refused:http_400'],
  ['m3u', 401, '', 'credentials_refused:http_401'],
  ['m3u', 502, '', 'unreachable:http_502'],
  ['m3u', 429, '', 'unreachable:http_429'],
  ['m3u', 884, '', 'unreachable:http_884'],
  ['m3u', 302, '', 'unknown:http_302'],
  ['m3u', 200, ' ', 'unknown:empty'],
  ['xtream', 200, '[]', 'unknown:no_user_info'],
  ['xtream', 200, 'OK', 'not_a_playlist:not_xtream'],
  ['xtream', 200, account({ auth: 1, status: 'Expired' }), 'ok_on_device:xtream'],
  ['xtream', 200, account({ auth: 1, status: 'Banned' }), 'credentials_refused:banned'],
  ['xtream', 200, account({ auth: 0, status: '', exp_date: '1000' }), 'expired:xtream'],
  ['xtream', 200, account({ auth: 0 }), 'credentials_refused:auth_0'],
  ['macPortal', 200, 'anything', 'unknown:reachable'],
])('reads for %s: %i "%s" as %s', (type, status, body, summary, headers = {}) => {
  const response = { status, body, header: (name: string) => headers[name] };
  expect(diagnosisSummary(classifyProbeResponse(response, type, 'tv.example'))).toBe(summary);
});

it('introduces itself as one player after the other while that may help', async () => {
  const { requests, diagnosis } = open(
    { status: 403 },
    { failure: 'reset' },
    { status: 461 },
    { body: account({ auth: 1 }) },
  );
  const { kind } = await inTime(diagnosis().diagnose(link('xtream')));
  expect(kind).toBe('ok_on_device');
  const agents = requests.map(({ headers }) => headers?.[0]?.[1]);
  expect(new Set(agents).size).toBe(4);
});

it('finds the player that a server knows', async () => {
  const players = new KnownPlayers();
  const server = open({ failure: 'reset' }, {}, { body: account({ auth: 1 }) });
  const login = { server: 'h', username: 'a', password: 'b' };
  expect(await inTime(checkXtreamAccount(server.http, login, players))).toMatchObject({ ok: true });
  expect(players.nameFor('http://h')).toBe(server.requests[2]!.headers![0]![1]);
});

it('keeps to its time, and gives the first probe the most of it', async () => {
  const slow = open({ status: 403, lateMs: 3600 });
  const result = await inTime(slow.diagnosis().diagnose(link('xtream')));
  expect(diagnosisSummary(result)).toBe('unreachable:http_403');
  expect(slow.requests.map(({ headMs }) => headMs)).toEqual([5000, 3000]);

  const silent = open({ lateMs: 60_000 });
  const startedAt = Date.now();
  const endedAt = silent
    .diagnosis()
    .diagnose(link('xtream'))
    .then((end) => [diagnosisSummary(end), Date.now() - startedAt]);
  expect(await inTime(endedAt)).toEqual(['unknown:budget', 9000]);
});

it.each([
  ['http://gone.example', 'reference.known', 'dns_not_found'],
  ['http://gone.example', 'reference.example', 'unknown:offline'],
  ['http://tv.known', 'reference.known', 'unknown:dns_flaky'],
])('tells %s from a lost network with %s', async (url, reference, summary) => {
  const { http, diagnosis } = open({ failure: 'dns' });
  const input = link('xtream', url);
  const check = await checkXtreamAccount(http, { ...input, server: url });
  expect(check.errorCode).toBe('network:dns');
  for (const known of [check, null])
    expect(diagnosisSummary(await diagnosis(reference).diagnose(input, known))).toBe(summary);
});

const YESTERDAY = String(Date.parse('2026-02-28') / 1000);
it.each<[string, Answer, object]>([
  ['auth wins over the status', { body: account({ auth: '1', status: 'Expired' }) }, { ok: true }],
  [
    'an active account past its date',
    { body: account({ status: 'Active', exp_date: YESTERDAY }) },
    { ok: true },
  ],
  ['a date that is over', { body: account({ auth: 0, exp_date: YESTERDAY }) }, { errorCode: 'expired' }],
  ['a ban wins over auth', { body: account({ auth: 1, status: 'Banned' }) }, { ok: false, banned: true }],
  ['a wrong password', { body: account({ auth: 0 }) }, { errorCode: 'auth_failed' }],
  ['no account', { body: '{}' }, { errorCode: 'no_user_info' }],
  ['a web page', { body: '<html>' }, { errorCode: 'malformed_response' }],
  ['nothing', {}, { errorCode: 'empty_body' }],
  ['silence', { lateMs: 60_000 }, { errorCode: 'timeout' }],
  ['an error', { status: 500 }, { errorCode: 'http_500', m3uFallbackUrl: null }],
  [
    'the least form of streams',
    { body: account({ auth: 1, allowed_output_formats: ['MPEGTS', 'rtmp'], max_connections: '2' }) },
    { liveUrlFormat: 'ts', maxConnections: 2, authStatus: 'Active', expiresAt: null },
  ],
])('reads an account: %s', async (_, answer, facts) => {
  const { http, requests } = open(answer);
  const login = { server: ' tv.example:80/sub// ', username: ' a&b ', password: 'c d' };
  expect(await inTime(checkXtreamAccount(http, login))).toMatchObject(facts);
  expect(requests[0]!.address).toBe('http://tv.example:80/sub/player_api.php?username=a%26b&password=c+d');
});

const LIST = '#EXTM3U\n#EXTINF:-1,One\nhttp://h/1\n';
const NO_ENTRIES: Answer = {};

it.each([
  [6000, undefined, { errorCode: 'http_404', m3uFallbackUrl: expect.stringContaining('get.php') }],
  [9000, undefined, { errorCode: 'timeout', m3uFallbackUrl: null }],
  // The viewer has named a list, so that it is added as one.
  [9000, 'http://h/get.php?username=a&password=b&type=m3u', { errorCode: 'http_404', m3uFallbackUrl: null }],
])('does not call a server missing that takes %i ms to write its list (%s)', async (lateMs, list, facts) => {
  const [api, written] = [open({ status: 404 }), open({ body: LIST, lateMs })];
  const request = (question: HttpRequest, signal?: AbortSignal) =>
    (question.address.includes('get.php') ? written : api).http.request(question, signal);
  const login = { server: 'h', username: 'a', password: 'b', list };
  expect(await inTime(checkXtreamAccount({ request }, login))).toMatchObject(facts);
});

it('asks a closed server for its playlist in the time that is left', async () => {
  const { http, requests } = open({ status: 451, lateMs: 7000 }, { body: LIST });
  const check = await inTime(checkXtreamAccount(http, { server: 'h', username: 'a', password: 'b' }));
  expect(check).toMatchObject({ ok: false, errorCode: 'http_451' });
  expect(check.m3uFallbackUrl).toBe('http://h/get.php?username=a&password=b&type=m3u_plus');
  expect(requests[1]).toMatchObject({ headMs: 2000, list: 'shared' });
});

it.each<[string, Answer, boolean]>([
  ['a missing page', { status: 404 }, true],
  ['a web page', { body: '<html>' }, true],
  ['nothing', {}, true],
  ['nothing, but has an empty one', NO_ENTRIES, false],
  ['an account that is over', { body: account({ auth: 0, status: 'Expired' }) }, false],
  ['a wrong login', { status: 401 }, false],
  ['a busy server', { status: 429 }, false],
  ['a server that is out of order', { status: 502 }, false],
])('looks for the playlist of a server whose interface answers with %s: %s', async (_, answer, looks) => {
  const { http, requests } = open(answer);
  const request = async (question: HttpRequest) =>
    question.address.includes('get.php')
      ? {
          status: 200,
          address: '',
          headers: [],
          body: new Blob([answer === NO_ENTRIES ? '#EXTM3U\n' : LIST]).stream(),
        }
      : http.request(question);
  const check = await inTime(checkXtreamAccount({ request }, { server: 'h', username: 'a', password: 'b' }));
  expect([check.ok, check.m3uFallbackUrl !== null]).toEqual([false, looks]);
  expect(requests.length).toBeGreaterThan(0);
});

it.each([
  ['http_403', 'xtream', 'addPlaylist.diagnosis.refused'],
  ['http_461', 'xtream', 'addPlaylist.diagnosis.refused'],
  ['http_403', 'm3u', 'error.PLAYLIST_LIST_REFUSED'],
  ['http_502', 'm3u', 'addPlaylist.diagnosis.unreachable'],
  ['timeout', 'xtream', 'addPlaylist.diagnosis.unreachable'],
] as const)('tells a server that refuses from one that is silent (%s, %s)', (code, type, text) => {
  const t = ((key: string) => key) as never;
  const result = { kind: 'unreachable', code, type, host: 'tv.example' } as const;
  expect(localizedDiagnosisMessage({ t, language: 'en' }, result)).toBe(text);
});
