import { createClient } from '@supabase/supabase-js';
import { WebSocket } from 'ws';
import type { Services } from './index.ts';

/** A device of its own, with the published library for accounts. For tests. */
export function openAccountsClient({ settings }: Pick<Services, 'settings'>) {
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

/** A new account, and its calls to the backend. For tests. */
export async function openTestAccount(services: Services, email: string) {
  const client = openAccountsClient(services);
  const { data, error } = await client.auth.signUp({ email, password: 'correct horse' });
  if (!data.session) throw error;
  const { access_token: token, user } = data.session;
  return { client, token, userId: user.id, call: backendCaller(services, token) };
}

export type BackendCall = ReturnType<typeof backendCaller>;

export function backendCaller({ settings }: Pick<Services, 'settings'>, token: string) {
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
