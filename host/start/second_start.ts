import { once } from 'node:events';
import { createBirpc } from 'birpc';
import { WebSocket } from 'ws';
import { encode, HOST_EVENTS, type HostFunctions, type LaunchFacts } from '#platform/contract.ts';
import { addressOf } from '../door/door_server.ts';
import { cookieOf } from '../door/guard.ts';
import type { CommandLine } from './command_line.ts';
import { readDoorNote } from './door_note.ts';
import { isFolderTaken, portOfRunningHost, takeFolder, waitForFolder } from './one_host.ts';
import { openWindow } from './windows.ts';

/** A host that is serving a starting page on a busy machine can take several seconds. */
const RESPONSE_MS = 30_000;

type RunningHost = Awaited<ReturnType<typeof callRunningHost>>;

/**
 * Locks the data folder. If a host runs there, this start hands it the link, shows its page and exits, unless
 * it brings another version: then it takes the place of that host, with its layout and port.
 */
export async function takeFolderOrHandOver(own: string, commandLine: CommandLine, buildId: string) {
  const folder = takeFolder(own);
  if (folder) return { folder, commandLine };
  const { link, opensWindow, isTelevision } = commandLine;
  try {
    const running = await callRunningHost(own, link);
    const { address, port, isOpen, launch } = running;
    if (isTelevision && !launch.isTelevision) {
      console.error(
        'Korvello is running already in the touch layout. End it first, or add --second-device to start a television beside it.',
      );
      process.exit(1);
    }
    if (commandLine.isLogged && !launch.isLogged) {
      console.error('Korvello is running already, without a log. End it first.');
      process.exit(1);
    }
    // The desktop starts us with a link, and may not know the settings of the viewer's shell.
    const isUpdate = !link && launch.buildId !== buildId;
    const obstacle = isUpdate && (await endForUpdate(running));
    if (isUpdate && !obstacle)
      return {
        folder: await waitForFolder(own),
        // An open page connects to this host by itself, and loads anew.
        commandLine: {
          ...commandLine,
          port,
          isTelevision: launch.isTelevision,
          opensWindow: opensWindow && !isOpen,
        },
      };
    console.log(`Korvello is running already${link ? ' and got the link' : ''}: ${address}`);
    if (obstacle) console.log(obstacle);
    // An open page handles the link, so a second window would be useless.
    if (opensWindow && !(link && isOpen)) await openWindow(address, own, launch.isTelevision);
    process.exit(0);
  } catch (error) {
    console.error(`Korvello is running already, but cannot be reached: ${(error as Error).message}.`);
    process.exit(1);
  }
}

/** Asks the running host to end. Returns a sentence for the viewer if it has to go on. */
async function endForUpdate({ port, cookie, isOpen, launch }: RunningHost) {
  if (launch.buildId) {
    const { isEnding } = await post<{ isEnding: boolean }>({ port, cookie }, 'make-way');
    return isEnding
      ? null
      : 'A film or a download is under way there, so the new version comes with a later start.';
  }
  if (isOpen) return 'A new version is ready. Close the window of the old one, then start again.';
  await quitAsPage({ port, cookie });
  return null;
}

/** Hosts that do not tell their build id end only when a page asks them to. */
async function quitAsPage({ port, cookie }: Pick<RunningHost, 'port' | 'cookie'>) {
  const socket = new WebSocket(`ws://127.0.0.1:${port}/door`, { headers: { cookie } });
  await once(socket, 'open');
  const host = createBirpc<HostFunctions>(
    {},
    {
      post: (message) => socket.send(message),
      on: () => {},
      serialize: encode,
      eventNames: [...HOST_EVENTS],
    },
  );
  host.quit();
}

/**
 * Returns the settings of the host that runs in `own`, for a second device. Exits with a message without one.
 */
export async function settingsOfFirstDevice(own: string) {
  try {
    if (!isFolderTaken(own)) throw new Error('start it first, without --second-device');
    return (await callRunningHost(own, null)).launch.settings;
  } catch (error) {
    console.error(`The first device cannot be reached: ${(error as Error).message}.`);
    process.exit(1);
  }
}

async function callRunningHost(own: string, link: string | null) {
  const port = await portOfRunningHost(own);
  if (!port) throw new Error('it does not open');
  const { secret, ticket } = readDoorNote(own).note;
  const cookie = cookieOf({ pagePort: port, secret });
  const state = await post<{ isOpen: boolean; launch: LaunchFacts }>({ port, cookie }, 'started-again', {
    link,
  });
  return { ...state, port, cookie, address: addressOf(port, ticket) };
}

async function post<Answer>(host: { port: number; cookie: string }, path: string, body = {}) {
  const response = await fetch(`http://127.0.0.1:${host.port}/${path}`, {
    method: 'POST',
    headers: { cookie: host.cookie },
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(RESPONSE_MS),
  });
  if (!response.ok) throw new Error(`it answers ${response.status}`);
  return (await response.json()) as Answer;
}
