import type { LaunchFacts } from '#platform/contract.ts';
import { addressOf } from '../door/door_server.ts';
import { cookieOf } from '../door/guard.ts';
import type { CommandLine } from './command_line.ts';
import { readDoorNote } from './door_note.ts';
import { isFolderTaken, portOfRunningHost } from './one_host.ts';
import { openWindow } from './windows.ts';

/** A host that is serving a starting page on a busy machine can take several seconds. */
const RESPONSE_MS = 30_000;

/** Passes the link to the running host and shows its page. Resolves with the exit code. */
export async function handOver(own: string, { link, opensWindow, isTelevision }: CommandLine) {
  try {
    const { address, isOpen, launch } = await callRunningHost(own, link);
    if (isTelevision && !launch.isTelevision) {
      console.error(
        'Korvello is running already in the touch layout. End it first, or add --second-device to start a television beside it.',
      );
      return 1;
    }
    console.log(`Korvello is running already${link ? ' and got the link' : ''}: ${address}`);
    // An open page handles the link, so a second window would be useless.
    if (opensWindow && !(link && isOpen)) await openWindow(address, own, launch.isTelevision);
    return 0;
  } catch (error) {
    console.error(`Korvello is running already, but cannot be reached: ${(error as Error).message}.`);
    return 1;
  }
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
  const { secret, ticket } = readDoorNote(own);
  const response = await fetch(`http://127.0.0.1:${port}/started-again`, {
    method: 'POST',
    headers: { cookie: cookieOf({ pagePort: port, secret }) },
    body: JSON.stringify({ link }),
    signal: AbortSignal.timeout(RESPONSE_MS),
  });
  if (!response.ok) throw new Error(`it answers ${response.status}`);
  const state = (await response.json()) as { isOpen: boolean; launch: LaunchFacts };
  return { ...state, address: addressOf(port, ticket) };
}
