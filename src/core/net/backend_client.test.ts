/*
 * Runs the backend client and its helpers against small raw servers that send a fixed response
 * head and body, so the tests can reach odd answers as well as good ones. Each network test opens
 * a fresh client, because a client remembers its profile, its playlist and whether the backend
 * names playlists. The platform below is shared by these tests. The tables at the end call the
 * failure texts and the device name header directly, without a server.
 */
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest';
import { TEST_DEVICE } from '#app/testing/open_device.ts';
import { createTestPlatform } from '#host/testing/platform.ts';
import { startOddServer } from '#host/testing/raw_server.ts';
import { Failure } from '#platform/contract.ts';
import { BackendClient } from './backend_client.ts';
import { deviceNameHeader } from './device_name_header.ts';
import { describeFailure, errorCodeOf } from './failure_messages.ts';
import { pathTo } from './path_to.ts';
import { BackendRefusal, readData } from './response_envelope.ts';

let platform: Awaited<ReturnType<typeof createTestPlatform>>;
beforeAll(async () => {
  platform = await createTestPlatform();
});
afterAll(() => platform.dispose());
// The platform outlives each test, so a spy left on its `http` would carry over into the next one.
afterEach(() => void vi.restoreAllMocks());

/**
 * Builds a client with a signed-in session. Its refresh reports "outage", so a refused token would
 * not lead to a second request.
 */
function openClient(backendApiBase: string) {
  return new BackendClient({
    http: platform.http,
    backendApiBase,
    session: {
      currentAccessToken: () => 'token',
      currentUserId: () => 'user',
      refreshSession: async () => 'outage',
    },
    device: TEST_DEVICE,
    deviceNameHeader: 'Phone',
    language: () => 'pt-BR',
  });
}
/**
 * Without a Content-Length, the body lasts until the connection closes.
 */
const answer = (head: string, body = '{}') => `HTTP/1.1 ${head}\r\nConnection: close\r\n\r\n${body}`;

it('tells who asks, and goes on with the profile that the backend serves', async () => {
  await using server = await startOddServer(answer('200 OK\r\nX-Profile-Fallback: p2'));
  const client = openClient(server.address);
  const served: string[] = [];
  client.profileFallbackEvents.listen((profile) => served.push(profile));
  client.currentProfileId = 'p1';
  // Sent as p1, since the client reads the profile before its first wait. By the time the answer
  // names p2, the viewer has moved on to p3, and a late fallback must not undo that choice.
  const late = client.get('/playlists');
  client.currentProfileId = 'p3';
  await late;
  expect(client.currentProfileId).toBe('p3');
  // This call goes out as p3 and is answered for p2, so the client switches and tells its
  // listeners. The next call already goes out as p2, which equals the fallback, so `served` holds
  // one entry and not two.
  await client.get('/playlists');
  await client.get('/playlists');
  expect(served).toEqual(['p2']);
  expect(client.baseHeaders()).toMatchObject({
    'Accept-Language': 'pt-BR',
    'X-Profile-Id': 'p2',
    'X-Device-Name': 'Phone',
    'X-App-Version': '1.0.0+50',
  });
});

// The header decides when it is there, whatever is active at the backend: "home" is taken although
// "away" is active. Only without it does the client ask for the active playlist.
it.each([
  ['names the playlist', 'X-Playlist-Id: home', 'away', true],
  ['names another one', 'X-Playlist-Id: away', 'home', false],
  ['names none, while it is the active one there', 'X-Other: 1', 'home', true],
  ['names none, while another one is active there', 'X-Other: 1', 'away', false],
])('takes a response that %s for what it is', async (_, header, activeThere, isTaken) => {
  // The same body serves both the call itself and the client's own question about the active
  // playlist, which reads `activePlaylist` from it.
  const body = JSON.stringify({ success: true, data: {}, activePlaylist: { id: activeThere } });
  await using server = await startOddServer(answer(`200 OK\r\n${header}`, body));
  const client = openClient(server.address);
  client.currentPlaylistId = 'home';
  const call = client.get('/player/live/recent', { isAboutPlaylist: true });
  await (isTaken ? call : expect(call).rejects.toThrow('another playlist'));
});

// A new client has not yet seen a playlist named, so it asks for the active one before it sends a
// change. In the first row that answer carries the header, which shows that the backend respects
// the playlist of a call, so the change goes out although "away" is active.
it.each([
  ['names playlists', 'X-Playlist-Id: away', 'away', true],
  ['names none, while ours is the active one there', 'X-Other: 1', 'home', true],
  ['names none, while another one is active there', 'X-Other: 1', 'away', false],
])('changes a playlist at a backend that %s', async (_, header, activeThere, isSent) => {
  const body = JSON.stringify({ success: true, data: {}, activePlaylist: { id: activeThere } });
  await using server = await startOddServer(answer(`200 OK\r\n${header}`, body));
  const client = openClient(server.address);
  client.currentPlaylistId = 'home';
  const requests = vi.spyOn(platform.http, 'request');
  const call = client.delete(pathTo('/bookmarks/:stream/:type', { stream: 7, type: 'movie' }), undefined, {
    changesPlaylist: true,
  });
  await (isSent ? call : expect(call).rejects.toThrow('another playlist'));
  // Looks for the DELETE itself, because the preceding question passes through the same `request`
  // and would count as a call.
  expect(requests.mock.calls.some(([{ method }]) => method === 'DELETE')).toBe(isSent);
});

it.each<[string, string, Partial<BackendRefusal>]>([
  ['200 OK', '{"success":false,"data":{}}', { code: 'format' }],
  ['200 OK', '<html>', { code: 'format' }],
  ['502 Bad', '<html>', { status: 502, reason: null, text: null }],
  [
    '400 Bad',
    '{"code":"PLAYLIST_BANNED","error":"No","detail":"12"}',
    { reason: 'PLAYLIST_BANNED', text: 'No', detail: 12 },
  ],
  ['422 No', '{"message":"MAC_PORTAL_NOT_SUPPORTED"}', { reason: 'MAC_PORTAL_NOT_SUPPORTED', text: null }],
])('reads no data from %s %s', async (head, body, failure) => {
  await using server = await startOddServer(answer(head, body));
  // The call resolves even for a 502 or a page of HTML. It is `readData` that turns such an answer
  // into a failure.
  const asked = await openClient(server.address).get('/playlists');
  expect(() => readData(asked)).toThrow(expect.objectContaining(failure));
});

const known = ['error.PLAYLIST_BANNED', 'error.INTERNAL_ERROR'];
/**
 * Returns each key as its own text, so the table can compare keys. Only the two known codes count
 * as translated, which is why NEW_ONE falls back to the backend's own words.
 */
const texts = { t: (key: string) => key, exists: (key: string) => known.includes(key) } as never;
it.each<[unknown, string, string]>([
  [new Failure('timeout'), 'REQUEST_TIMEOUT', 'errors.timeoutError'],
  [new Failure('dns'), 'NETWORK_UNREACHABLE', 'errors.serverUnavailable'],
  [new Failure('format'), 'INTERNAL_ERROR', 'errors.invalidFormat'],
  [new Failure('unavailable', 'HTTP 502'), 'INTERNAL_ERROR', 'errors.serverError'],
  [new Error('bug'), 'INTERNAL_ERROR', 'errors.connectionError'],
  [new BackendRefusal(401, null, 'Who?', null), 'INTERNAL_ERROR', 'errors.sessionExpired'],
  [new BackendRefusal(400, 'PLAYLIST_BANNED', 'No', null), 'PLAYLIST_BANNED', 'error.PLAYLIST_BANNED'],
  [new BackendRefusal(400, 'NEW_ONE', 'Not so', null), 'NEW_ONE', 'Not so'],
  [new BackendRefusal(500, null, null, null), 'INTERNAL_ERROR', 'errors.serverError'],
])('words %s', (error, code, message) => {
  expect(errorCodeOf(error)).toBe(code);
  expect(describeFailure(texts, error)).toBe(message);
});

// The plain name wins when there is one. Otherwise the name's UTF-8 bytes are hashed, and the
// single byte of "a" gives e40c292c.
it('names a device whose name no header can hold', () => {
  expect(deviceNameHeader('Téléphone', 'Telephone')).toBe('Telephone');
  expect(deviceNameHeader('a', null)).toBe('device-e40c292c');
});
