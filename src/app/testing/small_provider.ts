import { onTestFinished } from 'vitest';
import { serveSmallProvider } from './small_provider_server.ts';

/** A small provider that stops when the test ends. */
export async function startSmallProvider(titles: Parameters<typeof serveSmallProvider>[0]) {
  const { provider, close } = await serveSmallProvider(titles);
  onTestFinished(close);
  return provider;
}
