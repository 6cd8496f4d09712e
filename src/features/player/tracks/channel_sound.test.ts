import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import type { TrackChoice } from '#features/profiles';
import { createTestPlatform } from '#host/testing/platform.ts';
import { startProvider } from '#local-services/provider/index.ts';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import type { PlayerServices } from '../player_services.ts';
import { openTestPage } from '../testing/test_page.ts';

/** Real players need Node, and the page a few names of the browser. */
beforeEach(() => {
  vi.stubGlobal('document', { visibilityState: 'hidden', addEventListener() {}, removeEventListener() {} });
  vi.stubGlobal('cancelAnimationFrame', () => {});
});

const liveChannel = { streamId: 1, name: 'Arena One', versions: [] } as unknown as LiveChannel;
/** How long a track is silent that libmpv has not loaded ahead. */
const SILENCE_MS = 5000;

it.each<[string, string, Partial<TrackChoice>, string]>([
  ['a transport stream', '.ts', { audioLang: 'eng' }, '2'],
  ['HLS, which names no languages', '.m3u8', { audioTitle: 'Track 2' }, '2'],
  ['a channel without the remembered track', '.ts', { audioTitle: 'Track 7' }, '1'],
])(
  '%s speaks the viewer’s language from its first sound, and another one soon after it is chosen',
  async (_case, format, saved, first) => {
    const troubles = { sendsAhead: true, hidesLanguages: first === '1' };
    const [host, provider] = await Promise.all([createTestPlatform(), startProvider({ troubles })]);
    onTestFinished(async () => void (await Promise.all([host.dispose(), provider.close()])));
    const streamUrl = `${provider.address}/live/demo/demo/1${format}`;
    const createPlayer: typeof host.createPlayer = (onEvent, options) =>
      host.createPlayer(onEvent, { ...options, ao: 'null' });
    const { page } = await openTestPage({
      launch: { kind: 'channel', streamUrl, liveChannel, liveStreamId: 1 },
      services: {
        platform: { createPlayer },
        channelLanguages: { load: () => saved, save() {} },
        liveTv: { recordRecentChannel() {} },
        liveQuality: { isLiveAutoQualityActive: () => false },
        streamAddresses: { resolveLiveStreamUrl: async () => streamUrl },
        playlists: { activePlaylist: { id: 'home' }, accountOf: () => undefined },
      } as unknown as PlayerServices,
    });
    const { engine } = page;
    const heard: (string | null)[] = [];
    engine.selectedTracks.listen(({ audio }) => audio && heard.push(audio));
    const untilHeard = (id: string) =>
      vi.waitFor(async () => {
        expect(heard).toEqual([id]);
        expect(Number(await engine.get('audio-pts'))).toBeGreaterThan(0.5);
      });
    await untilHeard(first);

    // On a busy machine any track can be late, but one that is not loaded ahead is late each time.
    await vi.waitFor(async () => {
      const other = engine.state.audioTracks.find(({ id }) => id !== engine.state.selected.audio)!;
      heard.length = 0;
      const chosenAt = performance.now();
      page.parts.tracks.chooseAudio(other);
      await untilHeard(other.id);
      expect(performance.now() - chosenAt).toBeLessThan(SILENCE_MS);
    });
  },
);
