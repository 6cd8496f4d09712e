/*
 * Runs `answerJobs` inside the test's own process against a real WebSocket server. A stubbed
 * `self` plays the worker's scope, so messages go in through `onmessage` and come out through
 * `postMessage`. The first connection is dropped and the second is answered late.
 */
import { once } from 'node:events';
import type { AddressInfo } from 'node:net';
import { expect, it, onTestFinished, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { answerJobs } from './answer_jobs.ts';

it('waits for a busy host, and connects again for the next job after a failure', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const host = new WebSocketServer({ port: 0, host: '127.0.0.1' });
  // Closing the server leaves open sockets alone, so they are ended first.
  onTestFinished(() => {
    for (const socket of host.clients) socket.terminate();
    host.close();
  });
  await once(host, 'listening');
  const worker = { postMessage: vi.fn(), onmessage: (_: { data: object }) => {} };
  // These stubs must stand before `answerJobs` runs, because it assigns `self.onmessage` at once.
  vi.stubGlobal('self', worker);
  vi.stubGlobal('location', { host: `127.0.0.1:${(host.address() as AddressInfo).port}` });
  vi.stubGlobal('WebSocket', WebSocket);
  answerJobs({ double: async ({ number }: { number: number }) => 2 * number });
  worker.onmessage({ data: { greeting: 'ticket' } });

  const ask = async (id: number) => {
    // Listening starts before the job is posted, so that the connection cannot be missed.
    const connected = once(host, 'connection');
    worker.onmessage({ data: { id, name: 'double', input: { number: 21 } } });
    const [socket] = await connected;
    return socket;
  };
  (await ask(1)).terminate();
  await vi.waitFor(() =>
    expect(worker.postMessage).toHaveBeenCalledWith(expect.objectContaining({ id: 1, code: 'refused' })),
  );
  // This resolves only if a second connection is made, which proves that the failed one was
  // forgotten.
  const socket = await ask(2);
  vi.advanceTimersByTime(30_000);
  socket.send(Buffer.from('ticket'));
  await vi.waitFor(() =>
    expect(worker.postMessage).toHaveBeenCalledWith({ id: 2, kind: 'answer', answer: 42 }),
  );
});
