import { once } from 'node:events';
import { createBirpc } from 'birpc';
import { WebSocket } from 'ws';
import { openTestAccount } from '#local-services/testing.ts';
import { decode, encode, type HostFunctions } from '#platform/contract.ts';
import type { HostProcess } from './host_process.ts';

type HostAddresses = Pick<HostProcess, 'address' | 'origin' | 'services'>;

const HINTS = ['liveQuality', 'autoplayNext', 'xray', 'moodRoulette', 'sync', 'tvLongPress'];

/**
 * Registers an account and stores its session in the host, so that the next page load starts signed in and
 * past the intro and the set-up. Returns the account with a function for backend calls.
 */
export async function signInHost(host: HostAddresses, email: string, { showsHints = false } = {}) {
  const { door, close } = await connectToDoor(host);
  const launched = (await door.launchFacts()).settings;
  const settings = {
    KORVELLO_ACCOUNTS_URL: host.services,
    KORVELLO_ACCOUNTS_KEY: launched.KORVELLO_ACCOUNTS_KEY!,
    // Direct, so that the test's own calls are neither recorded nor blocked by the proxy.
    KORVELLO_API_URL: host.services,
  };
  const { session, userId, call } = await openTestAccount({ settings }, email);
  await call('POST /auth/onboarding-complete');
  const project = new URL(host.services).hostname.split('.')[0];
  await door.secretWrite(`sb-${project}-auth-token`, JSON.stringify(session));
  // Hints would cover controls. A test of them passes `showsHints`.
  if (!showsHints) await door.preferencesWrite([['features.hintsShown', HINTS]]);
  close();
  return { email, userId, call, demoAddress: launched.KORVELLO_DEMO_ADDRESS! };
}

async function connectToDoor(host: HostAddresses) {
  const cookie = (await fetch(host.address)).headers.getSetCookie()[0]!.split(';')[0]!;
  const socket = new WebSocket(`${host.origin.replace('http', 'ws')}/door`, { headers: { cookie } });
  await once(socket, 'open');
  const door = createBirpc<HostFunctions>(
    {},
    {
      post: (message) => socket.send(message),
      on: (receive) => void socket.on('message', receive),
      serialize: (message) => encode(message),
      deserialize: decode,
    },
  );
  return { door, close: () => socket.close() };
}
