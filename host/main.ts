import { writeFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { HOUR_MS } from '#local-services/durations.ts';
import { type ServicesOptions, startServices } from '#local-services/index.ts';
import { environmentOf } from '#platform/contract.ts';
import { createAbilities } from './abilities.ts';
import { openDoor } from './door/door_server.ts';
import type { DoorKey } from './door/guard.ts';
import { Links } from './door/links.ts';
import { type Folders, openFolders } from './folders.ts';
import { reportBug } from './report_bug.ts';
import { ProviderLines } from './requests/provider_line.ts';
import { SharedLists } from './requests/shared_lists.ts';
import { openGuideStore, openServicesStore } from './services_store.ts';
import { parseCommandLine } from './start/command_line.ts';
import { readDoorNote, writeDoorNote } from './start/door_note.ts';
import { endWithSentence } from './start/end_with_sentence.ts';
import { registerLinkSchemes } from './start/link_schemes.ts';
import { settingsOfFirstDevice, takeFolderOrHandOver } from './start/second_start.ts';
import {
  configuredTmdb,
  describeWrongAddresses,
  FILM_KEY_REFUSED,
  fillSettings,
  readSettings,
  type Settings,
} from './start/settings.ts';
import { closeWindow, openWindow } from './start/windows.ts';

/** Every build has a folder of its own. */
const BUILD = join(import.meta.dirname, '..');
const BUILD_ID = basename(BUILD);
const USUAL_PORT = 4870;
/** Confirmed writes are already on the disk, so a slow shutdown can be cut short. */
const LONGEST_END_MS = 900;

const closing: (() => unknown)[] = [];
async function close() {
  for (const closeOne of closing.splice(0).reverse()) await Promise.resolve(closeOne()).catch(reportBug);
}
let isEnding = false;
async function end() {
  if (isEnding) return;
  isEnding = true;
  setTimeout(() => process.exit(), LONGEST_END_MS);
  await close();
  process.exit();
}
for (const signal of ['SIGTERM', 'SIGINT', 'SIGHUP'] as const) process.on(signal, () => void end());

try {
  // `scripts/build.mjs` removes old builds, but none that a running process has marked like this.
  writeFileSync(join(BUILD, `used_by.${process.pid}`), '');
} catch {
  // Whoever may not write here cannot make builds either.
}

/** Opens the stores, the services and the door, and returns how to announce them. */
async function start(args: string[]) {
  const asked = parseCommandLine(args);
  const firstFolders = openFolders(asked.data);
  const firstSettings = asked.isSecondDevice ? await settingsOfFirstDevice(firstFolders.own) : null;
  const folders = firstSettings
    ? openFolders(join(firstFolders.documents, '../second-device'))
    : firstFolders;
  const { folder, commandLine } = await takeFolderOrHandOver(folders.own, asked, BUILD_ID);
  closing.push(folder.release);

  const links = new Links();
  if (commandLine.link) links.arrive(commandLine.link);
  const { given, environment = 'production' } = readSettings(firstFolders.own);
  const lines = new ProviderLines();
  // Tests have no minutes to wait.
  const lists = new SharedLists(process.env.NODE_ENV === 'test' ? { minuteMs: 3000 } : {});
  const services = firstSettings
    ? null
    : await startEmbeddedServices(folders, given, { lines, lists, openLink: (link) => links.arrive(link) });
  const embedded: Settings = { ...services?.settings };
  // The backend that a browser test names is a proxy in front of the embedded one.
  if (process.env.NODE_ENV === 'test' && given.KORVELLO_API_URL)
    embedded.KORVELLO_API_URL = given.KORVELLO_API_URL;

  const environmentName = commandLine.environment ?? environment;
  const launch = {
    isTelevision: commandLine.isTelevision,
    environment: environmentName,
    settings: firstSettings ?? fillSettings(given, embedded),
    isSecondDevice: commandLine.isSecondDevice,
    hasLostAccounts: services?.hasLostAccounts ?? false,
    buildId: BUILD_ID,
    isLogged:
      commandLine.isLogged ||
      environmentOf(environmentName) !== 'production' ||
      process.env.NODE_ENV === 'development',
  };
  let tellKey: (key: DoorKey) => void;
  const abilities = await createAbilities({
    folders,
    launch,
    links,
    lines,
    lists,
    opensWindow: commandLine.opensWindow,
    sessionBus: process.env.DBUS_SESSION_BUS_ADDRESS,
    quit() {
      closeWindow(folders.own);
      void end();
    },
    doorKey: new Promise((resolve) => {
      tellKey = resolve;
    }),
  });
  closing.push(() => abilities.close());

  const { note, isStored } = readDoorNote(folders.own);
  const wantedPort = commandLine.port ?? note.port ?? USUAL_PORT;
  const door = await openDoor({
    pageFolder: fileURLToPath(new URL('../page', import.meta.url)),
    pageServer: process.env.KORVELLO_PAGE_SERVER,
    folders,
    wantedPort,
    secret: note.secret,
    ticket: note.ticket,
    greeting: note.greeting,
    launch,
    connect: abilities.connect,
    startedAgain: (link) => link && links.arrive(link),
    makeWay() {
      if (abilities.isBusy()) return null;
      console.log('Another version was started and takes over.');
      return () => void end();
    },
    reportBug,
  });
  closing.push(() => door.close());
  const port = door.key.pagePort;
  tellKey!(door.key);
  try {
    if (!isStored || port !== note.port) writeDoorNote(folders.own, { ...note, port });
    folder.tellPort(port);
  } catch (error) {
    // Only a second start needs these, and a viewer with a full disk has to be able to delete downloads.
    console.warn(`Cannot write to ${folders.own}: ${(error as Error).message}`);
  }
  return {
    /** Prints the addresses and opens the window, if the command line asks for one. */
    async announce() {
      void describeWrongAddresses(given).then((lines) => lines.forEach((line) => void console.warn(line)));
      void services?.filmKey.refusal.then((isRefused) => isRefused && console.warn(FILM_KEY_REFUSED));
      if (wantedPort !== 0 && port !== wantedPort)
        console.log(`Port ${wantedPort} is taken, this is ${port}.`);
      if (services && !given.KORVELLO_ACCOUNTS_URL)
        console.log(`Mails of the embedded accounts: ${services.mailsAddress}`);
      // Only the embedded provider's login is printed, never one that the user has set.
      if (services && !given.KORVELLO_DEMO_ADDRESS) {
        const {
          KORVELLO_DEMO_ADDRESS: address,
          KORVELLO_DEMO_USER: user,
          KORVELLO_DEMO_PASSWORD: password,
        } = services.settings;
        console.log(`Demo provider (Xtream): ${address}, user ${user}, password ${password}`);
      }
      console.log(door.address);
      if (commandLine.opensWindow) {
        // A browser may fail after it has started.
        console.log('If no window opens, open this address in a browser on this machine.');
        await openWindow(door.address, folders.own, launch.isTelevision);
        if (!commandLine.data && !commandLine.isSecondDevice)
          await abilities.watchNext
            .showWith((actions) => registerLinkSchemes([process.execPath, process.argv[1]!], actions))
            .catch(reportBug);
      }
    },
  };
}

async function startEmbeddedServices(
  folders: Folders,
  given: Settings,
  shared: Pick<ServicesOptions, 'lines' | 'lists' | 'openLink'>,
) {
  const store = await openServicesStore(folders);
  closing.push(() => store.close());
  const started = await startServices({
    store,
    openGuideStore: () => openGuideStore(folders),
    ...shared,
    tmdb: configuredTmdb(given),
    opensWeather: process.env.NODE_ENV === 'test',
    pictureFolder:
      process.env.NODE_ENV === 'test' ? join(import.meta.dirname, '../../../pictures') : undefined,
    // Browser tests read its lists again and again, and are as good with the usual few films and series.
    provider:
      process.env.NODE_ENV === 'test'
        ? {}
        : {
            entries: 6000,
            language: new Intl.Locale(Intl.DateTimeFormat().resolvedOptions().locale).language,
          },
    // In browser tests a background check would use up the bad weather that is meant for the page.
    playlistCheckIntervalMs: process.env.NODE_ENV === 'test' ? undefined : HOUR_MS,
    matchAlertIntervalMs: process.env.NODE_ENV === 'test' ? undefined : 30_000,
  });
  closing.push(() => started.close());
  return { ...started, hasLostAccounts: store.isAfresh };
}

const { announce } = await start(process.argv.slice(2)).catch(endWithSentence);
// From here on an uncaught error is logged and does not end the host, which may be playing a film.
process.on('uncaughtException', reportBug);
process.on('unhandledRejection', reportBug);

await announce();

// Browser tests run many hosts one after the other in this process, because each new process spends
// seconds of processor time on compiling. "end" closes the host, and the next message has the
// arguments of its successor.
if (process.env.NODE_ENV === 'test') {
  process.on('disconnect', () => void end());
  process.on('message', async (order: string[] | 'end') => {
    if (order !== 'end') return (await start(order)).announce();
    await close();
    process.send!('closed');
  });
}
