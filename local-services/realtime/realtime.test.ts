/*
 * Runs the real services on an in-memory store and checks through Supabase clients who receives
 * row changes and broadcasts, and through a bare socket how upgrades are refused. The accounts
 * opened at the start are shared by the tests. Since a delivery to the wrong device would show
 * only as an extra call, the listeners of a test share one mock whose calls are counted.
 */
import { once } from 'node:events';
import { connect } from 'node:net';
import type { RealtimeChannel } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { type Services, startServices } from '../index.ts';
import { MemoryStore } from '../store.ts';
import { openTestAccount } from '../testing.ts';

type TestAccount = Awaited<ReturnType<typeof openTestAccount>>;
let services: Services;
let [ada, bob] = [] as unknown as [TestAccount, TestAccount];
beforeAll(async () => {
  services = await startServices({ store: new MemoryStore() });
  ada = await openTestAccount(services, 'ada@example.org');
  bob = await openTestAccount(services, 'bob@example.org');
});
afterAll(async () => {
  // Channels go first, while the server is still there to answer.
  await Promise.all([ada, bob].map(({ client }) => client.removeAllChannels()));
  await services.close();
});

const joined = (channel: RealtimeChannel) =>
  new Promise<void>((resolve, reject) => {
    // The first state decides. Later ones, such as that of closing, find the promise settled and
    // change nothing.
    channel.subscribe((state, error) => (state === 'SUBSCRIBED' ? resolve() : reject(error ?? state)));
  });

it("tells a user's devices of his own rows only", async () => {
  const received = vi.fn();
  const listen = ({ client }: TestAccount, userId: string, event = '*' as const) => {
    const wish = { event, schema: 'public', table: 'bookmarks', filter: `user_id=eq.${userId}` };
    return joined(client.channel(`rt-bookmarks-${userId}`).on('postgres_changes', wish, received));
  };
  await listen(ada, ada.userId);
  await listen(bob, ada.userId); // subscribes to another account's rows
  // Same account but another table, so the filter on `bookmarks` has to hold this one back.
  services.realtime.publish({ table: 'notes', type: 'INSERT', accountId: ada.userId, record: { id: 1 } });
  services.realtime.publish({
    table: 'bookmarks',
    type: 'DELETE',
    accountId: ada.userId,
    oldRecord: { id: 2 },
  });
  await vi.waitFor(() => expect(received).toHaveBeenCalled());
  // Leaves time for a wrong second delivery to arrive before the calls are counted.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(received).toHaveBeenCalledOnce();
  expect(received.mock.calls[0]?.[0]).toMatchObject({
    eventType: 'DELETE',
    old: { id: 2, user_id: ada.userId },
  });
});

it('passes messages between the devices of one account', async () => {
  const received = vi.fn();
  const second = await openTestAccount(services, 'cleo@example.org');
  // From here on this client acts for Ada's account, as her second device.
  await second.client.auth.signInWithPassword({ email: 'ada@example.org', password: 'correct horse' });
  const [from, to, foreign] = [ada, second, bob].map(({ client }) => client.channel('living-room'));
  to!.on('broadcast', { event: 'pause' }, received);
  // Bob uses the same topic, so only his account keeps the message from him.
  foreign!.on('broadcast', { event: 'pause' }, received);
  await Promise.all([from, to, foreign].map((channel) => joined(channel!)));
  await from!.send({ type: 'broadcast', event: 'pause', payload: { at: 12 } });
  await vi.waitFor(() => expect(received).toHaveBeenCalled());
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(received).toHaveBeenCalledOnce();
  expect(received.mock.calls[0]?.[0]).toMatchObject({ event: 'pause', payload: { at: 12 } });
  await second.client.removeAllChannels();
});

// The first address parses but has the unknown path `//`; the second cannot be parsed because of
// the space in its host.
it.each([
  ['//', '127.0.0.1', 404],
  ['/', 'no host', 400],
])('refuses a connection to %s at %s', async (path, host, status) => {
  const { port } = new URL(services.settings.KORVELLO_API_URL);
  const socket = connect(Number(port), '127.0.0.1');
  // Written by hand so that path and host reach the server exactly as given.
  socket.write(`GET ${path} HTTP/1.1\r\nHost: ${host}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n\r\n`);
  expect(String(await once(socket, 'data'))).toContain(`HTTP/1.1 ${status}`);
  socket.destroy();
});
