import { addressOf } from '../door/door_server.ts';
import { cookieOf } from '../door/guard.ts';
import type { CommandLine } from './command_line.ts';
import { readDoorNote } from './door_note.ts';
import { portOfRunningHost } from './one_host.ts';
import { openWindow } from './windows.ts';

const ANSWER_MS = 5000;

/** Passes the link to the running host and shows its page. Resolves with the exit code. */
export async function handOver(own: string, { link, opensWindow }: CommandLine) {
  const port = await portOfRunningHost(own);
  const { secret, ticket } = readDoorNote(own);
  try {
    if (!port) throw new Error('it does not open');
    const answer = await fetch(`http://127.0.0.1:${port}/started-again`, {
      method: 'POST',
      headers: { cookie: cookieOf({ pagePort: port, secret }) },
      body: JSON.stringify({ link }),
      signal: AbortSignal.timeout(ANSWER_MS),
    });
    if (!answer.ok) throw new Error(`it answers ${answer.status}`);
    const { isOpen } = (await answer.json()) as { isOpen: boolean };
    console.log(`Korvello is running already${link ? ' and got the link' : ''}: ${addressOf(port, ticket)}`);
    // An open page handles the link, so a second window would be useless.
    if (opensWindow && !(link && isOpen)) await openWindow(addressOf(port, ticket));
    return 0;
  } catch (error) {
    console.error(`Korvello is running already, but cannot be reached: ${(error as Error).message}.`);
    return 1;
  }
}
