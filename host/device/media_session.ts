import type { NowPlayingMetadata, PageFunctions } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { NativeChannels } from './channels.ts';
import type { MprisPlayer } from './mpris.ts';

const CHANNEL = 'com.korvello.now_playing';

export interface MediaSessionOptions {
  /**
   * The address of the desktop's D-Bus session. Without one, the channel accepts its calls and does nothing.
   */
  sessionBus?: string | undefined;
}

/** Shows what plays in the desktop's media widget, and passes media keys on to the page that is playing. */
export function createMediaSession(
  { sessionBus }: MediaSessionOptions,
  channels: NativeChannels,
): Ability<object> {
  let owner: PageFunctions | null = null;
  let player: Promise<MprisPlayer | null> = Promise.resolve(null);

  const sendCommand = (method: string, argument?: unknown) =>
    // A page that has just closed has nothing left to control.
    void owner?.channelCalled(CHANNEL, method, argument).catch(() => {});

  const deactivate = async () => {
    const last = player;
    owner = null;
    player = Promise.resolve(null);
    (await last)?.close();
  };
  /** Calls from other pages are ignored: the one that activated the session last owns it. */
  const ifOwner =
    (action: (player: MprisPlayer, argument: Record<string, unknown>) => void) =>
    async (argument: unknown, page: PageFunctions) => {
      const current = page === owner ? await player : null;
      if (current) action(current, Object(argument));
      return null;
    };

  channels.add(CHANNEL, {
    activateSession(_, page) {
      // The D-Bus library is loaded on first use, to keep it out of the host's start.
      if (sessionBus && !owner)
        player = import('./mpris.ts').then(({ connectMpris }) => connectMpris(sessionBus, sendCommand));
      owner = page;
      return null;
    },
    setMetadata: ifOwner((current, argument) => current.setMetadata(readMetadata(argument))),
    setPlaybackState: ifOwner((current, { playing, positionMs }) =>
      current.setPlaybackState(playing === true, wholeNumber(positionMs)),
    ),
    clear: ifOwner((current) => current.setMetadata(null)),
    async deactivateSession(_, page) {
      if (page === owner) await deactivate();
      return null;
    },
  });

  return {
    connect({ page, gone }) {
      gone.addEventListener('abort', () => page === owner && void deactivate(), { once: true });
      return {};
    },
    close: deactivate,
  };
}

const wholeNumber = (value: unknown) => (Number.isFinite(value) ? Math.max(0, Math.round(Number(value))) : 0);
/** D-Bus disconnects a sender whose text contains a null character or half of a surrogate pair. */
const busText = (value: unknown) => (typeof value === 'string' ? value.replace(/[\0\p{Cs}]/gu, '') : '');

function readMetadata(argument: Record<string, unknown>): NowPlayingMetadata {
  const artworkUrl = busText(argument.artworkUrl);
  return {
    title: busText(argument.title),
    subtitle: busText(argument.subtitle),
    // The address comes from a playlist, and the desktop would open a "file:" one as well.
    artworkUrl: /^https?:\/\//i.test(artworkUrl) ? artworkUrl : '',
    durationMs: wholeNumber(argument.durationMs),
    isLive: argument.isLive === true,
    supportsSkip: argument.supportsSkip === true,
    supportsJumps: argument.supportsJumps === true,
  };
}
