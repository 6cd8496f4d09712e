import { type ChildProcess, execFile, spawn } from 'node:child_process';
import { randomInt } from 'node:crypto';
import { once } from 'node:events';
import { mkdir, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface, type Interface } from 'node:readline';
import { promisify } from 'node:util';
import type { SettingName } from '#platform/contract.ts';
import { currentHost } from '../../scripts/build.mjs';

export interface HostOptions {
  /** The arguments after `npm start --`. */
  args?: string[];
  /** For the first start only. */
  port?: string;
  /** A test can set PATH to substitute programs, such as a browser that only records its arguments. */
  settings?: Partial<Record<SettingName | 'PATH', string>>;
  /**
   * Runs in the process of an earlier host and leaves it to the next one, which saves seconds of processor
   * time. A host with a PATH or an expected error has a process of its own all the same.
   */
  sharesProcess?: boolean;
  /**
   * Starts it as `npm start` does, without the test controls, so that its speed and
   * memory are what viewers get.
   */
  isInstalled?: boolean;
  /** An error message that the test provokes. It goes to `expectedErrors`, all others to the terminal. */
  expectedError?: RegExp;
}

/**
 * Linux gives outgoing connections ports above these, which could take one while its host restarts. Browsers refuse
 * the port 10080.
 */
const unusedPort = () => String(randomInt(10_081, 30_000));

/** `.ci/run` names another version. */
const NODE = process.env.HOST_NODE ?? process.execPath;

/** Processes whose host has ended. */
const idleProcesses: ChildProcess[] = [];

/** The built host in a process of its own, on a free port that it keeps. */
export class HostProcess {
  readonly data: string;
  readonly #options: HostOptions;
  readonly #sharesProcess: boolean;
  /** The page's address, including the access key. */
  address = '';
  /** The page with the mails that the embedded accounts sent. */
  mails = '';
  readonly expectedErrors: string[] = [];
  /** All that it has printed but errors. */
  readonly printed: string[] = [];
  process!: ChildProcess;
  #output!: Interface;

  private constructor(data: string, options: HostOptions) {
    this.data = data;
    this.#options = options;
    this.#sharesProcess = !!options.sharesProcess && !options.settings?.PATH && !options.expectedError;
  }

  static async start(options: HostOptions = {}) {
    const host = new HostProcess(await mkdtemp(join(tmpdir(), 'korvello-')), options);
    const { PATH: _, ...settings } = options.settings ?? {};
    const own = join(host.data, 'own');
    await mkdir(own, { mode: 0o700 });
    const lines = Object.entries(settings).map(([name, value]) => `${name}="${value}"\n`);
    await writeFile(join(own, 'settings.env'), lines.join(''));
    await host.#start(['--port', options.port ?? unusedPort()]);
    return host;
  }

  /** Starts a second device on this host's services. Stop it before disposing of this one. */
  async startSecondDevice(args: string[] = []) {
    const second = new HostProcess(this.data, { args: ['--second-device', ...args] });
    await second.#start(['--port', unusedPort()]);
    return second;
  }

  get origin() {
    return new URL(this.address).origin;
  }

  /** Where the embedded services are; "/weather" makes them slow or broken. */
  get services() {
    return new URL(this.mails).origin;
  }

  /** Restarts with the same data, after a clean shutdown or, with 'SIGKILL', after a crash. */
  async restart(signal: NodeJS.Signals = 'SIGTERM', args: string[] = []) {
    await this.stop(signal);
    await this.#start(args);
  }

  async stop(signal: NodeJS.Signals = 'SIGTERM') {
    if (this.process.exitCode !== null || this.process.signalCode !== null) return;
    const ended = once(this.process, 'exit');
    this.process.kill(signal);
    await ended;
  }

  /** Kills the process that holds its players, as a crash inside libmpv does. */
  async crashPlayers() {
    const { pid } = this.process;
    const children = await readFile(`/proc/${pid}/task/${pid}/children`, 'utf8');
    for (const child of children.trim().split(' '))
      if (/player_process/.test(await readFile(`/proc/${child}/cmdline`, 'utf8')))
        process.kill(Number(child), 'SIGKILL');
  }

  /** Opens a link as the desktop does: a second process hands it to this one and exits. */
  async openLink(link: string) {
    const args = [currentHost, '--data', this.data, '--no-open', link];
    await promisify(execFile)(process.execPath, args);
  }

  async dispose() {
    if (this.#sharesProcess && this.process.connected) {
      this.process.send('end');
      const answered = new AbortController();
      const { signal } = answered;
      await Promise.race([once(this.process, 'message', { signal }), once(this.process, 'exit', { signal })]);
      answered.abort();
      this.#output.close();
      if (this.process.connected) idleProcesses.push(this.process);
    } else await this.stop();
    await rm(this.data, { recursive: true });
  }

  async #start(args: string[]) {
    const { args: given = [], settings, expectedError, isInstalled } = this.#options;
    const all = ['--data', this.data, '--no-open', ...args, ...given];
    const idle = this.#sharesProcess && idleProcesses.pop();
    if (idle) idle.send(all);
    this.process =
      idle ||
      spawn(NODE, [isInstalled ? 'scripts/start.mjs' : currentHost, ...all], {
        stdio: ['ignore', 'pipe', expectedError ? 'pipe' : 'inherit', this.#sharesProcess ? 'ipc' : 'ignore'],
        env: {
          ...process.env,
          ...(isInstalled ? { MALLOC_ARENA_MAX: '1' } : { NODE_ENV: 'test' }),
          PATH: settings?.PATH ?? process.env.PATH,
        },
      });
    if (expectedError)
      createInterface(this.process.stderr!).on('line', (line) => {
        if (expectedError.test(line)) this.expectedErrors.push(line);
        else console.error(line);
      });
    this.#output = createInterface(this.process.stdout!);
    this.address = await new Promise<string>((resolve, reject) => {
      const fail = (code: number) => reject(new Error(`The host ended with ${code}.`));
      this.process.once('exit', fail);
      this.#output.on('line', (line) => {
        this.printed.push(line);
        if (line.startsWith('Mails')) this.mails = line.slice(line.indexOf('http://'));
        if (!line.startsWith('http://')) return;
        this.process.off('exit', fail);
        resolve(line);
      });
    });
  }
}
