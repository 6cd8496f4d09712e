import {
  Failure,
  type LaunchFacts,
  type MediaRequest,
  type PageFunctions,
  type PlayerCalls,
  type PlayerEvent,
} from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { DoorKey } from '../door/guard.ts';
import { OwnPaths } from '../files/own_paths.ts';
import type { Folders } from '../folders.ts';
import type { ProviderLines, Watching } from '../requests/provider_line.ts';
import { startPlayers } from './players.ts';
import { isSettable } from './properties.ts';

export interface PlayerOptions {
  folders: Folders;
  lines: ProviderLines;
  launch: LaunchFacts;
  /** The key that guards the frames. Resolves once the door is open. */
  doorKey: Promise<DoorKey>;
}
type Players = Awaited<ReturnType<typeof startPlayers>>;

/**
 * libmpv can also open devices, its own pseudo-protocols and any file. A remote
 * playlist must not reach those.
 */
const NETWORK = /^(https?|rtmps?|rtmpe|rtsps?|rtp|udp|mmsh?|srt):\/\//i;

function checkSettable(properties: Record<string, string>) {
  const refused = Object.entries(properties).find((property) => !isSettable(...property));
  if (refused) throw new Failure('denied', `A page may not set ${refused.join('=')}`);
}

/**
 * One page's player. Calls reach it in order, even while it is being created or an address is being resolved.
 */
class Component {
  #turn: Promise<unknown> = Promise.resolve();
  /** The connection that the last opening took. */
  #booking: Watching | null = null;
  #opening = 0;

  constructor(
    readonly page: PageFunctions,
    readonly process: Promise<Players>,
    /** A silent preview, which nobody misses when it ends. */
    readonly isPreview: boolean,
  ) {}

  /** Takes a connection for this stream, in place of the one before. */
  connect(lines: ProviderLines, { address, account }: MediaRequest, opening: number) {
    this.disconnect();
    this.#opening = opening;
    if (NETWORK.test(address)) this.#booking = lines.of(account, address).watch();
  }

  disconnect() {
    this.#booking?.leave();
    this.#booking = null;
  }

  /** Follows the events of the last opening, and returns what the page learns. */
  follow(event: PlayerEvent, opening: number): PlayerEvent {
    if (opening !== this.#opening || !this.#booking) return event;
    if (event.kind === 'tracks' && event.tracks.length > 0) this.#booking.noteArrival();
    if (event.kind !== 'error') return event;
    const isInUse = event.status !== undefined && this.#booking.leaveRefused(event.status) === 'inUse';
    this.disconnect();
    return { ...event, isInUse };
  }

  /** Whether, and after how many milliseconds, a refused player should ask again. */
  pauseAfterRefusal(opening: number, ...refusal: Parameters<Watching['pauseAfterRefusal']>) {
    return (opening === this.#opening && this.#booking?.pauseAfterRefusal(...refusal)) || null;
  }

  async call<Answer, Found = void>(
    ask: (players: Players['players'], found: Found) => Promise<Answer>,
    find?: () => Promise<Found>,
  ) {
    const handedOn = this.#turn.then(async () => {
      const found = (await find?.()) as Found;
      const { players } = await this.process;
      // The promise is wrapped so that the next call does not wait for its result.
      return { answer: ask(players, found) };
    });
    this.#turn = handedOn.catch(() => {}); // the caller gets the error
    return (await handedOn).answer;
  }
}

/** The players of all pages. They live in one process, which starts with the first player. */
export function createPlayers({ doorKey, folders, lines, launch }: PlayerOptions): Ability<PlayerCalls> {
  const ownPaths = new OwnPaths(folders);
  const components = new Map<string, Component>();
  let running: Promise<Players> | null = null;
  let isClosed = false;

  function start() {
    running ??= doorKey.then(async (key) => {
      const started = await startPlayers(key, launch.isLogged ?? false, {
        playerEvent(player, event, opening) {
          const component = components.get(player);
          component?.page.playerEvent(player, component.follow(event, opening), opening);
        },
        playerRefused: async (player, ...refusal) =>
          components.get(player)?.pauseAfterRefusal(...refusal) ?? null,
      });
      void started.ended.then(() => {
        running = null;
        const lost = [...components];
        components.clear();
        for (const [, component] of lost) component.disconnect();
        if (!isClosed) for (const [player, { page }] of lost) page.playerEvent(player, { kind: 'crashed' });
      });
      return started;
    });
    running.catch(() => {
      // The caller gets the error. The next call tries again, in case libmpv has been installed since.
      running = null;
    });
    return running;
  }
  const locate = async (address: string) =>
    NETWORK.test(address) ? address : ownPaths.locateContent(address);
  /** Only `playerCreate` restarts the process after a crash, because the earlier players are gone. */
  function component(player: string) {
    const found = components.get(player);
    if (!found) throw new Failure('closed', 'This player ended.');
    return found;
  }
  async function open(player: string, media: MediaRequest, opening: number) {
    const opened = component(player);
    return opened.call(
      async (players, address) => {
        // The player was closed, or its process ended, while the address was looked up.
        if (components.get(player) !== opened) throw new Failure('closed');
        opened.connect(lines, media, opening);
        if (address) return players.playerOpen(player, { ...media, address }, opening);
        await players.playerStop(player);
        const message = 'failed to open: no address of a film';
        opened.page.playerEvent(player, { kind: 'error', message }, opening);
      },
      () => locate(media.address).catch(() => null),
    );
  }
  async function close(player: string) {
    const closed = components.get(player);
    components.delete(player);
    closed?.disconnect();
    // If no process is running, this player never existed.
    const started = await closed?.process.catch(() => null);
    if (started) await Promise.race([closed?.call((players) => players.playerClose(player)), started.ended]);
  }

  return {
    connect: ({ page, gone }) => {
      const own = new Set<string>();
      gone.addEventListener('abort', () => {
        for (const player of own) close(player).catch(() => {}); // its process has just ended
      });
      return {
        playerPrepare: async () => (await start()).players.playerPrepare(),
        async playerCreate(player, options) {
          checkSettable(options ?? {});
          const created = new Component(page, start(), options?.mute === 'yes');
          components.set(player, created);
          own.add(player);
          const answer = await created.call((players) => players.playerCreate(player, options));
          if (gone.aborted) await close(player);
          return answer;
        },
        playerOpen: open,
        async playerStop(player) {
          const stopped = component(player);
          return stopped.call((players) => {
            stopped.disconnect();
            return players.playerStop(player);
          });
        },
        playerSeek: async (player, seconds) =>
          component(player).call((players) => players.playerSeek(player, seconds)),
        async playerSet(player, property, value) {
          checkSettable({ [property]: value });
          return component(player).call((players) => players.playerSet(player, property, value));
        },
        playerGet: async (player, property) =>
          component(player).call((players) => players.playerGet(player, property)),
        playerAddSubtitle: async (player, address, ...names) =>
          component(player).call(
            (players, found) => players.playerAddSubtitle(player, found, ...names),
            () => locate(address),
          ),
        playerResize: async (player, box) =>
          component(player).call((players) => players.playerResize(player, box)),
        async playerClose(player) {
          own.delete(player);
          await close(player);
        },
      };
    },
    isBusy: () => [...components.values()].some(({ isPreview }) => !isPreview),
    async close() {
      isClosed = true;
      await (await running?.catch(() => null))?.stop();
    },
  };
}
