import { spawn } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { readFile, writeFile } from 'node:fs/promises';
import { cpus, networkInterfaces, totalmem } from 'node:os';
import { join } from 'node:path';
import {
  type DeviceCalls,
  Failure,
  type LaunchFacts,
  type NetworkLink,
} from '../../src/platform/contract.ts';
import type { Ability } from '../abilities.ts';
import type { Folders } from '../folders.ts';

export interface DeviceOptions {
  folders: Folders;
  launch: LaunchFacts;
  quit(): void;
}

/** Facts of this machine, and what only a native program may do on it. */
export async function createDevice({ folders, launch, quit }: DeviceOptions): Promise<Ability<DeviceCalls>> {
  const installationId = await readInstallationId(join(folders.own, 'installation'));
  const channels: Record<string, Record<string, (argument: unknown) => unknown>> = {
    'com.korvello.app/platform': {
      isAndroidTV: () => launch.isTelevision,
      getTotalMemoryMB: () => Math.round(totalmem() / 2 ** 20),
      getCpuCoreCount: () => cpus().length,
    },
  };
  return {
    connect: () => ({
      launchFacts: async () => launch,
      deviceFacts: async () => ({
        installationId,
        brand: 'Linux',
        model: process.arch,
        version: '0.1.0',
        build: 1,
        locale: Intl.DateTimeFormat().resolvedOptions().locale,
      }),
      networkLinks: async () => readLinks(),
      async openOutside(address) {
        if (!/^(https?|mailto):/i.test(address)) throw new Failure('address');
        spawn('xdg-open', [address], { stdio: 'ignore', detached: true }).on('error', () => {});
      },
      quit,
      async channelInvoke(channel, method, argument) {
        const call = channels[channel]?.[method];
        if (!call) throw new Failure('unavailable', `${channel} has no ${method}`);
        return call(argument);
      },
    }),
  };
}

async function readInstallationId(path: string) {
  const known = await readFile(path, 'utf8').catch(() => '');
  if (known) return known;
  const id = randomUUID();
  await writeFile(path, id, { mode: 0o600 });
  return id;
}

/** The embedded services are reached without a network, so loopback counts. */
function readLinks(): NetworkLink[] {
  const names = Object.keys(networkInterfaces());
  return names.map((name) => (/^wl/.test(name) ? 'wifi' : /^(en|eth)/.test(name) ? 'ethernet' : 'other'));
}
