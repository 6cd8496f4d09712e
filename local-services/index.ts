import { Hono } from 'hono';
import { listen } from './listen.ts';
import type { Store } from './store.ts';

export interface ServicesOptions {
  store: Store;
}

/** Everything that a machine without internet needs to be a whole television service. */
export async function startServices({ store }: ServicesOptions) {
  const ports = (store.get('ports') ?? {}) as { backend?: number };
  const app = new Hono();
  app.get('/api/health', (context) => context.json({ status: 'ok' }));
  const backend = await listen(app, ports.backend);
  // Stored playlists name these ports, so they stay.
  await store.put('ports', { backend: backend.port });
  return {
    settings: { KORVELLO_API_URL: backend.address },
    close: () => backend.close(),
  };
}
