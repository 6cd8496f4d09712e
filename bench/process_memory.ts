import { readdirSync, readFileSync } from 'node:fs';

/**
 * Returns the memory of a host, of the process of its players and of the one that shrinks pictures, in MB.
 */
export function memoryOf(hostPid: number) {
  const memory = { host: residentMb(hostPid), players: 0, pictures: 0 };
  for (const pid of childrenOf(hostPid)) {
    const command = readFileSync(`/proc/${pid}/cmdline`, 'utf8');
    if (command.includes('player_process')) memory.players += residentMb(pid);
    if (command.includes('picture_process')) memory.pictures += residentMb(pid);
  }
  return memory;
}

const residentMb = (pid: number) =>
  Number(/VmRSS:\s*(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1] ?? 0) / 1024;

const childrenOf = (pid: number) =>
  readdirSync(`/proc/${pid}/task`).flatMap((task) =>
    readFileSync(`/proc/${pid}/task/${task}/children`, 'utf8').split(' ').filter(Boolean).map(Number),
  );
