/*
 * Stands in for the application's services in metadata tests: a reader context with fixed
 * addresses, and a network that answers from a function and records what was asked. Tests hand
 * `http` to the code they check, then look at `requests` or `paths()`.
 */
import type { TFunction } from 'i18next';
import type { HttpRequest } from '#platform/contract.ts';
import type { Http } from '#platform/platform.ts';
import { ArtworkUrls } from './artwork/artwork_urls.ts';
import type { ReaderContext } from './records/reader_context.ts';

/** Texts are their own keys. */
export const testContext: ReaderContext = {
  artworkUrls: new ArtworkUrls({
    tmdbImagesUrl: 'https://img.example',
    supabaseUrl: 'https://hosted.example',
  }),
  texts: { t: ((key: string) => key) as TFunction },
};

/**
 * An object without a status means 200, and one without a body sends {}. "silence" leaves the
 * request open until its signal aborts.
 */
export type Reply = { status?: number; body?: unknown } | 'silence';

/**
 * A network without sockets, for tests on a fake clock. A text body is sent as it is, anything else as JSON.
 */
export function fakeNetwork(respond: (url: URL) => Reply | Promise<Reply>) {
  // Filled before `respond` runs, so requests that fail or are aborted are listed too.
  const requests: HttpRequest[] = [];
  const http: Pick<Http, 'request'> = {
    async request(request, signal) {
      requests.push(request);
      // Without a signal this never settles, so a silent reply then hangs.
      const aborted = new Promise<never>((_, reject) =>
        signal?.addEventListener('abort', () => reject(signal.reason)),
      );
      // The race lets an abort cut short a `respond` that is still pending.
      const reply = await Promise.race([respond(new URL(request.address)), aborted]);
      if (reply === 'silence') return aborted;
      const { status = 200, body = {} } = reply;
      const text = typeof body === 'string' ? body : JSON.stringify(body);
      return { status, address: request.address, headers: [], body: new Response(text).body! };
    },
  };
  return { http, requests, paths: () => requests.map(({ address }) => new URL(address).pathname) };
}
