/*
 * Checks which source StreamAddresses asks for each kind of playlist, and when it falls back to
 * the backend. The fake sources put their own name into the addresses they return, so the result
 * itself tells the path that was taken.
 */
import { describe, expect, it, vi } from 'vitest';
import type { Platform } from '#platform/platform.ts';
import type { SourceWork } from '../source_work.ts';
import { XtreamClient } from '../xtream/xtream_client.ts';
import { xtreamCredentials } from '../xtream/xtream_credentials.ts';
import { StreamAddresses } from './stream_addresses.ts';

type Kind = 'xtream' | 'portal' | 'm3u' | 'backend';

/** A playlist of one kind, whose addresses tell where they come from. */
function addressesOf(kind: Kind, { isEmpty = false } = {}) {
  // The real client is used for the addresses it builds from credentials, which takes no request,
  // so empty objects do for platform and work. Without credentials it has no address to offer.
  const xtream = new XtreamClient({ platform: {} as Platform, work: {} as SourceWork });
  if (kind === 'xtream') xtream.setCredentials(xtreamCredentials('tv.example/', 'a b', 'p/#', 'ts'));
  // With isEmpty the source still counts as the active one but has no address for the stream.
  const answer = (text: string) => async (id: number) => (isEmpty ? null : `${text}/${id}`);
  const link = async (id: number) => (isEmpty ? null : { address: `portal/${id}`, headers: {} });
  const addresses = new StreamAddresses({
    xtream,
    portal: {
      hasCredentials: kind === 'portal',
      portalLinkForStream: link,
      portalMovieLink: link,
      portalEpisodeLink: link,
    },
    m3u: {
      hasSource: kind === 'm3u',
      deviceM3uLiveUrl: answer('m3u'),
      deviceM3uStreamUrl: answer('m3u'),
    },
    backend: {
      liveStreamUrl: async (id) => `backend/${id}`,
      timeshiftUrl: async (id, minutes, start) => `backend/${id}/${minutes}/${start}`,
      movieStreamUrl: async (id, extension) => `backend/${id}.${extension}`,
      episodeStreamUrl: vi.fn().mockRejectedValue(new Error('no backend')),
    },
    // The suffix marks each address that went through the probe.
    containerProbe: async (address) => `${address}?probed`,
  });
  return addresses;
}

describe('the address of a stream', () => {
  // The user "a b" and password "p/#" in encoded form: a bare slash or # would change the path.
  const login = 'a%20b/p%2F%23';
  // Catch-up looks only at the Xtream credentials, so portal and M3U playlists get it from the
  // backend. Their films and episodes lack the suffix because they return before the probe. The
  // last null is the rejected backend call, which is caught.
  it.each<[kind: Kind, live: string, catchUp: string, film: string, episode: string | null]>([
    [
      'xtream',
      `http://tv.example/live/${login}/5.ts`,
      `http://tv.example/timeshift/${login}/60/2026-05-01:20-00/5.ts`,
      `http://tv.example/movie/${login}/5.mkv?probed`,
      `http://tv.example/series/${login}/5.mkv?probed`,
    ],
    ['portal', 'portal/5', 'backend/5/60/2026-05-01:20-00', 'portal/5', 'portal/5'],
    ['m3u', 'm3u/5', 'backend/5/60/2026-05-01:20-00', 'm3u/5', 'm3u/5'],
    ['backend', 'backend/5', 'backend/5/60/2026-05-01:20-00', 'backend/5..mkv?probed', null],
  ])('comes from the source: %s', async (kind, ...expected) => {
    const addresses = addressesOf(kind);
    expect([
      await addresses.resolveLiveStreamUrl(5),
      await addresses.fetchTimeshiftUrl(5, 60, '2026-05-01:20-00'),
      await addresses.resolveMovieStreamUrl(5, '.mkv'),
      await addresses.resolveEpisodeStreamUrl(5, '.mkv'),
    ]).toEqual(expected);
  });

  it('comes from the backend when a playlist on the device lacks it, but never for a portal', async () => {
    const m3u = addressesOf('m3u', { isEmpty: true });
    expect(await m3u.resolveLiveStreamUrl(5)).toBe('backend/5');
    // The extension defaults to mp4, and a backend address reached through an M3U playlist is not
    // probed.
    expect(await m3u.resolveMovieStreamUrl(5)).toBe('backend/5.mp4');
    const portal = addressesOf('portal', { isEmpty: true });
    // A portal's answer is final: its null is returned before the backend is considered.
    expect(await portal.resolveLiveStreamUrl(5)).toBeNull();
    expect(await portal.resolveMovieStreamUrl(5)).toBeNull();
  });
});
