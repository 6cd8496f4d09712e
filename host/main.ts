import { fileURLToPath } from 'node:url';
import { startServices } from '#local-services/index.ts';
import { createAbilities } from './abilities.ts';
import { openDoor } from './door/door_server.ts';
import type { DoorKey } from './door/guard.ts';
import { Links } from './door/links.ts';
import { openFolders } from './folders.ts';
import { openServicesStore } from './services_store.ts';
import { reportBug } from './start/bug_log.ts';
import { parseCommandLine } from './start/command_line.ts';
import { readDoorNote, writeDoorNote } from './start/door_note.ts';
import { registerLinkSchemes } from './start/link_schemes.ts';
import { takeFolder } from './start/one_host.ts';
import { handOver } from './start/second_start.ts';
import { fillSettings, readSettings } from './start/settings.ts';
import { openWindow } from './start/windows.ts';

const USUAL_PORT = 4870;
/** Confirmed writes are already on the disk, so a slow shutdown can be cut short. */
const LONGEST_END_MS = 900;

const commandLine = parseCommandLine(process.argv.slice(2));
const folders = openFolders(commandLine.data);
const folder = takeFolder(folders.own);
if (!folder) process.exit(await handOver(folders.own, commandLine));

const closing: (() => unknown)[] = [];
let isEnding = false;
async function end() {
  if (isEnding) return;
  isEnding = true;
  setTimeout(() => process.exit(), LONGEST_END_MS);
  for (const close of closing.reverse()) await Promise.resolve(close()).catch(reportBug);
  process.exit();
}
for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) process.on(signal, () => void end());

const store = await openServicesStore(folders);
closing.push(() => store.close());
const links = new Links();
if (commandLine.link) links.arrive(commandLine.link);
const services = await startServices({
  store,
  openLink: (link) => links.arrive(link),
  opensWeather: process.env.NODE_ENV === 'test',
});
closing.push(() => services.close());

const { given, environment = 'production' } = readSettings(folders.own);
let tellKey: (key: DoorKey) => void;
const abilities = await createAbilities({
  folders,
  launch: {
    isTelevision: commandLine.isTelevision,
    environment: commandLine.environment ?? environment,
    settings: fillSettings(given, services.settings),
  },
  links,
  quit: () => void end(),
  doorKey: new Promise((resolve) => {
    tellKey = resolve;
  }),
});
closing.push(() => abilities.close());

const note = readDoorNote(folders.own);
const wantedPort = commandLine.port ?? note.port ?? USUAL_PORT;
const door = await openDoor({
  pageFolder: fileURLToPath(new URL('../page', import.meta.url)),
  pageServer: process.env.KORVELLO_PAGE_SERVER,
  folders,
  wantedPort,
  secret: note.secret,
  ticket: note.ticket,
  connect: abilities.connect,
  startedAgain: (link) => link && links.arrive(link),
  reportBug,
});
closing.push(() => door.close());
const port = door.key.pagePort;
tellKey!(door.key);
writeDoorNote(folders.own, { ...note, port });
folder.tellPort(port);
// From here on an uncaught error is logged and does not end the host, which may be playing a film.
process.on('uncaughtException', reportBug);
process.on('unhandledRejection', reportBug);

if (wantedPort !== 0 && port !== wantedPort) console.log(`Port ${wantedPort} is taken, this is ${port}.`);
if (!given.KORVELLO_ACCOUNTS_URL) console.log(`Mails of the embedded accounts: ${services.mailsAddress}`);
console.log(door.address);
if (commandLine.opensWindow) {
  if (!(await openWindow(door.address))) console.log('Open this address in a browser of this machine.');
  if (!commandLine.data) await registerLinkSchemes([process.execPath, process.argv[1]!]).catch(reportBug);
}
