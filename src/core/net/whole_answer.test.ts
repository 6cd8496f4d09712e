import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { startOddServer, startRawServer } from '#host/testing/raw_server.ts';
import { Failure, type FailureCode } from '#platform/contract.ts';
import { classifyNetworkError } from './network_error.ts';
import { askWhole } from './whole_answer.ts';

let platform: Awaited<ReturnType<typeof createTestPlatform>>;
beforeAll(async () => {
  platform = await createTestPlatform();
});
afterAll(() => platform.dispose());

describe('askWhole', () => {
  it('reads what a server says', async () => {
    await using server = await startOddServer(
      'HTTP/1.1 200 OK\r\nX-Profile-Fallback: p2\r\nContent-Type: application/json\r\n\r\n{"a":1}',
    );
    const answer = await askWhole(platform.http, server);
    expect(answer).toMatchObject({ status: 200, text: '{"a":1}' });
    expect(answer.json()).toEqual({ a: 1 });
    expect(answer.header('x-profile-fallback')).toBe('p2');
  });

  it('tells a page that holds no JSON, without quoting it', async () => {
    await using server = await startOddServer('HTTP/1.1 502 Bad\r\n\r\n<html>secret');
    const answer = await askWhole(platform.http, server);
    expect(() => answer.json()).toThrow(new Failure('format'));
  });

  it('ends after its time though pieces keep coming, and tells that from being called off', async () => {
    await using server = await startRawServer((socket) => {
      socket.once('data', () => socket.write('HTTP/1.1 200 OK\r\n\r\n'));
      const drip = setInterval(() => socket.write('.'), 20);
      socket.on('close', () => clearInterval(drip));
    });
    await expect(askWhole(platform.http, server, { timeoutMs: 150 })).rejects.toMatchObject({
      code: 'timeout',
    });
    const leaving = new AbortController();
    const asked = askWhole(platform.http, server, { timeoutMs: 5000, signal: leaving.signal });
    setTimeout(() => leaving.abort(), 50);
    await expect(asked).rejects.toMatchObject({ code: 'aborted' });
  });

  it('takes no more than it can hold of an answer without an end', async () => {
    const piece = Buffer.alloc(2 ** 22, '[');
    await using server = await startRawServer((socket) => {
      const send = () => void (socket.writable && socket.write(piece, send));
      socket.once('data', () => socket.write('HTTP/1.1 200 OK\r\n\r\n', send));
    });
    const answer = await askWhole(platform.http, server);
    expect(answer.bytes.length).toBeLessThan(200 * 2 ** 20);
  });
});

it.each<[FailureCode, string]>([
  ['timeout', 'timeout'],
  ['tls', 'tls'],
  ['format', 'not_api'],
  ['dns', 'dns'],
  ['refused', 'refused'],
  ['reset', 'reset'],
  ['unreachable', 'unreachable'],
  ['socket', 'socket'],
  ['protocol', 'socket'],
  ['aborted', 'other'],
])('calls the failure "%s" "%s"', (code, word) => {
  expect(classifyNetworkError(new Failure(code))).toBe(word);
});
