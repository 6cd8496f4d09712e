/*
 * Assembles the host's native capabilities once and gives each connecting page one flat object
 * with the calls of them all. State that pages share lives in the abilities, while every
 * connection gets its own link with its page, its streamed responses and its abort signal. The
 * channel registry is created first, because the watch-next row, the device and the media session
 * are given it to add their handlers, and it is then listed as an ability itself.
 */
import { join } from 'node:path';
import type { HostFunctions, PageFunctions, StreamCalls } from '#platform/contract.ts';
import { NativeChannels } from './device/channels.ts';
import { createDevice, type DeviceOptions } from './device/device.ts';
import { createMediaSession, type MediaSessionOptions } from './device/media_session.ts';
import { WatchNextRow } from './device/watch_next.ts';
import type { Links } from './door/links.ts';
import { StreamedResponses } from './door/streamed_responses.ts';
import { createFiles } from './files/files.ts';
import type { Folders } from './folders.ts';
import { createImages } from './images/images_ability.ts';
import { createPlayers, type PlayerOptions } from './player/players_ability.ts';
import { createRequests, type RequestOptions } from './requests/requests_ability.ts';
import { createSockets } from './sockets/sockets.ts';
import { createBoxes } from './storage/boxes.ts';
import { createPreferences } from './storage/preferences.ts';
import { createSecrets } from './storage/secrets.ts';
import { createTransfers, type TransferOptions } from './transfers/transfers_ability.ts';

/** One connected page. */
export interface PageLink {
  page: PageFunctions;
  /** The streamed responses that this page is reading. */
  answers: StreamedResponses;
  /** Aborted when the page is gone. */
  gone: AbortSignal;
}
/** One native capability (files, requests, players …). `connect` returns its calls for one page. */
export interface Ability<Calls> {
  /**
   * Runs once for each page, so whatever it sets up for that page has to end with the link's
   * `gone` signal.
   */
  connect(link: PageLink): Calls;
  /** Whether the viewer would lose something if the host ended now. */
  isBusy?(): boolean;
  close?(): Promise<void>;
}
export interface HostOptions
  extends DeviceOptions,
    MediaSessionOptions,
    PlayerOptions,
    RequestOptions,
    TransferOptions {
  folders: Folders;
  links: Links;
}

/** Creates all native capabilities, independent of the transport that connects the pages. */
export async function createAbilities(options: HostOptions) {
  const { folders } = options;
  const channels = new NativeChannels();
  const watchNext = await WatchNextRow.open(join(folders.own, 'watch_next.json'));
  channels.add('korvello/player', watchNext.methods);
  const secrets = await createSecrets(folders);
  const abilities = [
    createRequests(options),
    createSockets(),
    await createPreferences(folders),
    secrets,
    createBoxes(folders),
    createFiles(folders),
    await createDevice(options, channels),
    createMediaSession(options, channels),
    channels,
    options.links,
    createPlayers(options),
    createImages(folders),
    createTransfers(options),
  ] as const;
  return {
    watchNext,
    connect(page: PageFunctions, gone: AbortSignal): HostFunctions {
      // Made per connection, so `read` and `stop` below reach only the responses of this page.
      const answers = new StreamedResponses();
      gone.addEventListener('abort', () => answers.pageLeft(), { once: true });
      const link = { page, answers, gone };
      const calls = abilities.map((ability) => ability.connect(link));
      const streams: StreamCalls = { read: (id) => answers.read(id), stop: (id) => answers.stop(id) };
      // Merges everything into the `streams` object. Only own enumerable properties are copied, so
      // an ability has to return its calls as properties and not as methods of a class prototype.
      // If two abilities return the same name, the later one in the list wins.
      return Object.assign(streams, ...calls) as HostFunctions;
    },
    // One busy ability is enough. Those without the optional method count as idle.
    isBusy: () => abilities.some((ability) => 'isBusy' in ability && ability.isBusy?.()),
    async close() {
      // The row is not in the list of abilities, so it is closed separately, before the others are
      // closed side by side.
      await watchNext.close();
      await Promise.all(abilities.map((ability) => 'close' in ability && ability.close?.()));
    },
  };
}
