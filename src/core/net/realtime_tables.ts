import type { RealtimeClient } from '@supabase/supabase-js';
import { loadCode } from '#platform/known_host.ts';
import type { Http } from '#platform/platform.ts';
import type { SessionStore } from '../auth/session_store.ts';
import { ignoreExpectedFailure } from '../services/failure.ts';

export interface TableWatch {
  table: string;
  event?: '*' | 'INSERT';
  /** Receives the new row, which is empty for a deletion. */
  onChange(row: Record<string, unknown>): void;
  /** The connection is back, and changes made meanwhile were not reported. */
  onReconnect?(): void;
}

interface RealtimeTablesOptions {
  http: Pick<Http, 'openSocket'>;
  session: Pick<SessionStore, 'currentUserId' | 'currentAccessToken' | 'subscribe'>;
  environment: { supabaseUrl: string; supabaseAnonKey: string };
}

interface Connection {
  readonly userId: string;
  readonly client: Promise<RealtimeClient>;
  /** By table: whether its channel is joined. */
  readonly tables: Map<string, boolean>;
}

/** Reports changes to the signed-in user's rows, over one shared connection that ends with the session. */
export class RealtimeTables {
  #connection: Connection | null = null;
  #isDisposed = false;
  readonly #stopListening: () => void;

  constructor(private readonly options: RealtimeTablesOptions) {
    this.#stopListening = options.session.subscribe(() => this.#onSessionChanged());
  }

  isWatching(table: string) {
    return this.#connection?.tables.get(table) === true;
  }

  /**
   * Watches the table until the session ends. Does nothing without a session, or if
   * the table is watched already.
   */
  async watch({ table, event = '*', onChange, onReconnect }: TableWatch) {
    const connection = this.#connect();
    if (!connection || connection.tables.has(table)) return;
    connection.tables.set(table, false);
    const client = await connection.client;
    if (connection !== this.#connection) return;
    const filter = {
      event: event as '*',
      schema: 'public',
      table,
      filter: `user_id=eq.${connection.userId}`,
    };
    let wasInterrupted = false;
    client
      .channel(`rt-${table}-${connection.userId}`)
      .on('postgres_changes', filter, (change) => onChange(change.new))
      .subscribe((status) => {
        const isJoined = status === 'SUBSCRIBED';
        connection.tables.set(table, isJoined);
        if (isJoined && wasInterrupted) onReconnect?.();
        wasInterrupted = !isJoined;
      });
  }

  dispose() {
    this.#stopListening();
    this.#disconnect();
    this.#isDisposed = true;
  }

  #connect() {
    const { http, session, environment } = this.options;
    const userId = session.currentUserId();
    if (userId !== this.#connection?.userId) this.#disconnect();
    if (!userId || this.#isDisposed) return null;
    this.#connection ??= {
      userId,
      tables: new Map(),
      // Loaded on demand, to keep the client out of the start-up bundle.
      client: loadCode(() => import('./realtime_socket.ts')).then(async ({ createRealtimeClient }) => {
        const client = createRealtimeClient({
          http,
          accountsUrl: environment.supabaseUrl,
          apiKey: environment.supabaseAnonKey,
          accessToken: () => session.currentAccessToken(),
        });
        await client.setAuth();
        return client;
      }),
    };
    return this.#connection;
  }

  #onSessionChanged() {
    if (this.options.session.currentUserId() !== this.#connection?.userId) return this.#disconnect();
    void this.#connection.client.then((client) => client.setAuth()).catch(ignoreExpectedFailure);
  }

  #disconnect() {
    const connection = this.#connection;
    this.#connection = null;
    void connection?.client
      .then(async (client) => {
        await client.disconnect();
        for (const channel of client.getChannels()) channel.teardown();
      })
      .catch(ignoreExpectedFailure);
  }
}
