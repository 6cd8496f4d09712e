import { Failure, type PageFunctions, type PlayerCalls } from '../../src/platform/contract.ts';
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

/** Player components of all pages, held by one process that starts with the first. */
export function createPlayers({ doorKey, folders }: PlayerOptions): Ability<PlayerCalls> {
  const ownPaths = new OwnPaths(folders);
  const pages = new Map<string, PageFunctions>();
  let running: Promise<Players> | null = null;
  let isClosed = false;

  function start() {
    running ??= doorKey.then(async (key) => {
      const started = await startPlayers(key, (player, event) =>
        pages.get(player)?.playerEvent(player, event),
      );
      void started.ended.then(() => {
        running = null;
        const lost = [...pages];
        pages.clear();
        if (!isClosed) for (const [player, page] of lost) page.playerEvent(player, { kind: 'crashed' });
      });
      return started;
    });
    running.catch(() => {
      // Whoever asked is told. The next one may find what was missing.
      running = null;
    });
    return running;
  }
  /** Files of ours are looked up first. Calls that come later wait for that, so that none overtakes an opening. */
  const lookups = new Map<string, Promise<unknown>>();
  function lookUp(player: string, address: string) {
    const found = NETWORK.test(address) ? Promise.resolve(address) : ownPaths.locateContent(address);
    lookups.set(player, Promise.allSettled([lookups.get(player), found]));
    return found;
  }
  /** Only `playerCreate` starts a new process after a crash: what it held is gone. */
  async function playersOf(player: string) {
    await lookups.get(player);
    if (!running || !pages.has(player)) throw new Failure('closed', 'This player ended.');
    return (await running).players;
  }
  async function close(player: string) {
    lookups.delete(player);
    if (!pages.delete(player)) return;
    const started = await running;
    await Promise.race([started?.players.playerClose(player), started?.ended]);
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
          const { players } = await start();
          pages.set(player, page);
          own.add(player);
          const created = await players.playerCreate(player, options);
          if (gone.aborted) await close(player);
          return created;
        },
        async playerOpen(player, media) {
          const address = await lookUp(player, media.address).catch(() => null);
          // Closed in the meantime: nobody waits for this film any more.
          if (!pages.has(player)) return;
          const players = await playersOf(player);
          if (address) return players.playerOpen(player, { ...media, address });
          await players.playerStop(player);
          page.playerEvent(player, { kind: 'error', message: 'failed to open: no address of a film' });
        },
        playerStop: async (player) => (await playersOf(player)).playerStop(player),
        playerSeek: async (player, seconds) => (await playersOf(player)).playerSeek(player, seconds),
        playerSet: async (player, ...property) => (await playersOf(player)).playerSet(player, ...property),
        playerGet: async (player, property) => (await playersOf(player)).playerGet(player, property),
        playerObserve: async (player, ...property) =>
          (await playersOf(player)).playerObserve(player, ...property),
        async playerAddSubtitle(player, address, ...names) {
          const found = await lookUp(player, address);
          await (await playersOf(player)).playerAddSubtitle(player, found, ...names);
        },
        playerResize: async (player, box) => (await playersOf(player)).playerResize(player, box),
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
