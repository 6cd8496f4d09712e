import { type ChildProcess, execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { promisify } from 'node:util';
import type { SettingName } from '#platform/contract.ts';
import { dist } from '../../scripts/build.mjs';

export interface HostOptions {
  /** The arguments after `npm start --`. */
  args?: string[];
  /** A test can set PATH to substitute programs, such as a browser that only records its arguments. */
  settings?: Partial<Record<SettingName | 'PATH', string>>;
  /** An error message that the test provokes. It goes to `expectedErrors`, all others to the terminal. */
  expectedError?: RegExp;
}

/** The built host in a process of its own, on a free port that it keeps. */
export class HostProcess {
  readonly data: string;
  readonly #options: HostOptions;
  /** The page's address, including the access key. */
  address = '';
  /** The page with the mails that the embedded accounts sent. */
  mails = '';
  readonly expectedErrors: string[] = [];
  process!: ChildProcess;

  private constructor(data: string, options: HostOptions) {
    this.data = data;
    this.#options = options;
  }

  static async start(options: HostOptions = {}) {
    const host = new HostProcess(await mkdtemp(join(tmpdir(), 'korvello-')), options);
    await host.#start(['--port', '0']);
    return host;
  }

  /** Starts a second device on this host's services. Stop it before disposing of this one. */
  async startSecondDevice(args: string[] = []) {
    const second = new HostProcess(this.data, { args: ['--second-device', ...args] });
    await second.#start(['--port', '0']);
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

  /** Opens a link as the desktop does: a second process hands it to this one and exits. */
  async openLink(link: string) {
    const args = [`${dist}/host/main.js`, '--data', this.data, '--no-open', link];
    await promisify(execFile)(process.execPath, args);
  }

  async dispose() {
    await this.stop();
    await rm(this.data, { recursive: true });
  }

  async #start(args: string[]) {
    const { args: given = [], settings, expectedError } = this.#options;
    const own = ['--data', this.data, '--no-open', ...args];
    this.process = spawn(process.execPath, [`${dist}/host/main.js`, ...own, ...given], {
      stdio: ['ignore', 'pipe', expectedError ? 'pipe' : 'inherit'],
      env: { ...process.env, NODE_ENV: 'test', ...settings },
    });
    if (expectedError)
      createInterface(this.process.stderr!).on('line', (line) => {
        if (expectedError.test(line)) this.expectedErrors.push(line);
        else console.error(line);
      });
    this.address = await new Promise<string>((resolve, reject) => {
      createInterface(this.process.stdout!).on('line', (line) => {
        if (line.startsWith('Mails')) this.mails = line.slice(line.indexOf('http://'));
        if (line.startsWith('http://')) resolve(line);
      });
      this.process.once('exit', (code) => reject(new Error(`The host ended with ${code}.`)));
    });
  }
}
