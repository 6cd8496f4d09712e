import { createClient } from '@supabase/supabase-js';
import { WebSocket } from 'ws';
import type { ProviderAddress } from './backend/provider_clients/provider_client.ts';
import type { Services } from './index.ts';
import { VIEWERS } from './provider/viewers.ts';

interface Addresses {
  settings: Pick<
    Services['settings'],
    'KORVELLO_API_URL' | 'KORVELLO_ACCOUNTS_URL' | 'KORVELLO_ACCOUNTS_KEY'
  >;
}

/** Creates an accounts client with its own session storage, like a separate device. For tests. */
export function openAccountsClient({ settings }: Addresses) {
  const kept = new Map<string, string>();
  const storage = {
    getItem: (name: string) => kept.get(name) ?? null,
    setItem: (name: string, value: string) => void kept.set(name, value),
    removeItem: (name: string) => void kept.delete(name),
  };
  return createClient(settings.KORVELLO_ACCOUNTS_URL, settings.KORVELLO_ACCOUNTS_KEY, {
    auth: { flowType: 'pkce', autoRefreshToken: false, detectSessionInUrl: false, storage },
    // The types of the library know only the browser's own class.
    realtime: { transport: WebSocket as never },
  });
}

/** Signs up a new account and returns a caller for its backend requests. For tests. */
export async function openTestAccount(services: Addresses, email: string) {
  const client = openAccountsClient(services);
  const { data, error } = await client.auth.signUp({ email, password: 'correct horse' });
  if (!data.session) throw error;
  const { access_token: token, user } = data.session;
  return { client, session: data.session, token, userId: user.id, call: backendCaller(services, token) };
}

export type BackendCall = ReturnType<typeof backendCaller>;

export function backendCaller({ settings }: Addresses, token: string) {
  return async (order: string, body?: object, headers: Record<string, string> = {}) => {
    const [method = 'GET', path] = order.split(' ');
    const response = await fetch(`${settings.KORVELLO_API_URL}/api${path}`, {
      method,
      headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json', ...headers },
      body: body ? JSON.stringify(body) : null,
    });
    // biome-ignore lint/suspicious/noExplicitAny: tests look into answers of all forms
    const answer: any = response.status === 204 ? null : await response.json();
    return { status: response.status, headers: response.headers, ...answer };
  };
}

/** A playlist of the demo provider. `viewer` is one of the accounts in `provider/README.md`. */
export function demoPlaylist(
  address: string,
  {
    name = 'Home',
    type = 'XTREAM',
    viewer = 'demo',
  }: { name?: string; type?: ProviderAddress['type']; viewer?: string } = {},
) {
  if (type === 'XTREAM') return { name, type, url: address, username: viewer, password: viewer };
  if (type === 'MAC_PORTAL') {
    const macAddress = VIEWERS.find(({ username }) => username === viewer)?.mac;
    return { name, type, url: `${address}/c/`, macAddress };
  }
  return { name, type, url: `${address}/get.php?username=${viewer}&password=${viewer}&type=m3u_plus` };
}

/** Adds a playlist without checking its provider and makes it the active one. Returns its id. */
export async function addTestPlaylist(call: BackendCall, playlist: object): Promise<string> {
  const added = await call('POST /playlists?pre_validated=1', { ...playlist, preValidated: true });
  if (added.status !== 201) throw new Error(`The playlist was not added: ${added.message}`);
  await call(`PUT /playlists/${added.data.playlist.id}/set-active`);
  return added.data.playlist.id;
}
