import { Failure, type PageFunctions, type PlayerCalls } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { DoorKey } from '../door/guard.ts';
import { OwnPaths } from '../files/own_paths.ts';
import type { Folders } from '../folders.ts';
import { startPlayers } from './players.ts';

export interface PlayerOptions {
  folders: Folders;
  /** Who may see the frames; known once the door is open. */
  doorKey: Promise<DoorKey>;
}
type Players = Awaited<ReturnType<typeof startPlayers>>;

/** libmpv also opens devices, its own little language and any file: a playlist of the network must not ask for those. */
const NETWORK = /^(https?|rtmps?|rtmpe|rtsps?|rtp|udp|mmsh?|srt):\/\//i;

/** Calls reach it in the order in which its page made them, also while it is being made or an address looked up. */
class Component {
  #turn: Promise<unknown> = Promise.resolve();

  constructor(
    readonly page: PageFunctions,
    readonly process: Promise<Players>,
  ) {}

  async call<Answer, Found = void>(
    ask: (players: Players['players'], found: Found) => Promise<Answer>,
    find?: () => Promise<Found>,
  ) {
    const handedOn = this.#turn.then(async () => {
      const found = (await find?.()) as Found;
      const { players } = await this.process;
      // Wrapped, because the next call does not wait for this answer.
      return { answer: ask(players, found) };
    });
    this.#turn = handedOn.catch(() => {}); // whoever asked is told
    return (await handedOn).answer;
  }
}

/** Player components of all pages, held by one process that starts with the first. */
export function createPlayers({ doorKey, folders }: PlayerOptions): Ability<PlayerCalls> {
  const ownPaths = new OwnPaths(folders);
  const components = new Map<string, Component>();
  let running: Promise<Players> | null = null;
  let isClosed = false;

  function start() {
    running ??= doorKey.then(async (key) => {
      const started = await startPlayers(key, (player, event) =>
        components.get(player)?.page.playerEvent(player, event),
      );
      void started.ended.then(() => {
        running = null;
        const lost = [...components];
        components.clear();
        if (!isClosed) for (const [player, { page }] of lost) page.playerEvent(player, { kind: 'crashed' });
      });
      return started;
    });
    running.catch(() => {
      // Whoever asked is told. The next one may find what was missing.
      running = null;
    });
    return running;
  }
  const locate = async (address: string) =>
    NETWORK.test(address) ? address : ownPaths.locateContent(address);
  /** Only `playerCreate` starts a new process after a crash: what it held is gone. */
  function component(player: string) {
    const found = components.get(player);
    if (!found) throw new Failure('closed', 'This player ended.');
    return found;
  }
  async function close(player: string) {
    const closed = components.get(player);
    components.delete(player);
    // Without a process there has never been one.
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
        async playerPrepare() {
          await start();
        },
        async playerCreate(player, options) {
          const created = new Component(page, start());
          components.set(player, created);
          own.add(player);
          const answer = await created.call((players) => players.playerCreate(player, options));
          if (gone.aborted) await close(player);
          return answer;
        },
        playerOpen: async (player, media) =>
          component(player).call(
            async (players, address) => {
              if (address) return players.playerOpen(player, { ...media, address });
              await players.playerStop(player);
              page.playerEvent(player, { kind: 'error', message: 'failed to open: no address of a film' });
            },
            () => locate(media.address).catch(() => null),
          ),
        playerStop: async (player) => component(player).call((players) => players.playerStop(player)),
        playerSeek: async (player, seconds) =>
          component(player).call((players) => players.playerSeek(player, seconds)),
        playerSet: async (player, ...property) =>
          component(player).call((players) => players.playerSet(player, ...property)),
        playerGet: async (player, property) =>
          component(player).call((players) => players.playerGet(player, property)),
        playerObserve: async (player, ...property) =>
          component(player).call((players) => players.playerObserve(player, ...property)),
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
    async close() {
      isClosed = true;
      await (await running?.catch(() => null))?.stop();
    },
  };
}
