import { availableParallelism, release, totalmem, type } from 'node:os';
import { join } from 'node:path';
import type { DeviceCalls, LaunchFacts } from '#platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';
import type { NativeChannels } from './channels.ts';
import { readInstallationId, readMachine } from './machine.ts';
import { readNetworkConstraints } from './network_constraints.ts';
import { isLoopback, NetworkLinks, readInterfaces } from './network_links.ts';
import { openOutside } from './open_outside.ts';
import { nudgePointer } from './pointer.ts';

/** As in package.json. The build counts up with every release. */
export const VERSION = '0.1.0';
const BUILD = 50;

export interface DeviceOptions {
  folders: Folders;
  launch: LaunchFacts;
  /** The host opens the window of its page, and may move the pointer there. */
  opensWindow?: boolean;
  quit(): void;
}

/** Provides facts about this machine and the actions that only a native program can perform. */
export async function createDevice(
  { folders, launch, opensWindow, quit }: DeviceOptions,
  channels: NativeChannels,
): Promise<Ability<DeviceCalls>> {
  const facts = {
    installationId: await readInstallationId(join(folders.own, 'installation')),
    ...(await readMachine()),
    osVersion: `${type()} ${release()}`,
    version: VERSION,
    build: BUILD,
    // Without the additions of the POSIX locale: "en-US-u-va-posix".
    locale: new Intl.Locale(Intl.DateTimeFormat().resolvedOptions().locale).baseName,
  };
  const backend = launch.settings.KORVELLO_API_URL ?? '';
  const links = new NetworkLinks(!URL.canParse(backend) || isLoopback(new URL(backend).hostname));

  channels.add('com.korvello.app/platform', {
    isAndroidTV: () => launch.isTelevision,
    getTotalMemoryMB: () => Math.round(totalmem() / 2 ** 20),
    getCpuCoreCount: () => availableParallelism(),
    nudgePointer: () => void (opensWindow && nudgePointer()),
  });
  channels.add('com.korvello.app/network', { constraints: readNetworkConstraints });

  return {
    connect(link) {
      links.connect(link);
      return {
        launchFacts: async () => launch,
        deviceFacts: async () => facts,
        networkLinks: async () => links.current,
        networkInterfaces: async () => readInterfaces(),
        openOutside,
        print(line, isBug) {
          if (isBug) console.error(line);
          else if (launch.isLogged) console.log(line);
        },
        quit,
      };
    },
  };
}
