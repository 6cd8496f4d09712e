/*
 * Plays the first start on a machine without libmpv, from the question in the terminal to a moving
 * picture. NewMachine makes a temporary home whose programs come first in the PATH, so sudo and
 * the package managers are small scripts and nothing is really installed. start() must have read
 * the question before it answers, and returns the addresses printed afterwards. The test starts
 * twice, once accepting the installation and once declining it, to run the shown command later.
 */
import { type ChildProcess, execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, chownSync, existsSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { addTestPlaylist, demoPlaylist } from '#local-services/testing.ts';
import { expectMovingPicture } from '../support/moving_picture.ts';
import { signInHost } from '../support/sign_in.ts';
import { expect, test } from '../support/test.ts';

const NOBODY = 65534;
const AS_NOBODY = `setpriv --reuid ${NOBODY} --regid ${NOBODY} --clear-groups`.split(' ');
/** Lets that user read the project wherever it lies, as its owner could. */
const READS_PROJECT = [
  '--inh-caps=+dac_override',
  '--ambient-caps=+dac_override',
  '--securebits=+no_setuid_fixup',
];
/**
 * Only root needs the prefix. For others it is empty, and the commands run as the user who runs
 * the test.
 */
const AS_ORDINARY_USER = process.getuid!() === 0 ? [...AS_NOBODY, ...READS_PROJECT] : [];

/** A user whose machine lacks libmpv until one of the package managers is asked for it. */
class NewMachine {
  readonly home = mkdtempSync(join(tmpdir(), 'korvello-home-'));
  readonly libmpv = join(this.home, 'libmpv.so.2');
  /**
   * The home leads the PATH, so its scripts hide the system's programs of the same name. LIBMPV
   * names a file that does not exist yet.
   */
  readonly #env = {
    ...process.env,
    HOME: this.home,
    PATH: `${this.home}:${process.env.PATH}`,
    LIBMPV: this.libmpv,
    DISPLAY: '',
    WAYLAND_DISPLAY: '',
  };
  #terminal: ChildProcess | null = null;
  output = '';

  constructor() {
    const libraries = execFileSync('/sbin/ldconfig', ['-p'], { encoding: 'utf8' });
    // A line like "libmpv.so.2 (libc6,x86-64) => /usr/lib/libmpv.so.2" yields the path after the
    // arrow. The machine that runs the test must therefore have the library.
    const library = process.env.LIBMPV ?? /libmpv\.so\.2 .*=> (.*)/.exec(libraries)![1];
    // Runs the rest of its arguments as they are, without asking for a password.
    this.#addProgram('sudo', 'exec "$@"');
    // "Installing" links the real library to the awaited place, and only if the arguments mention
    // mpv; other calls do nothing and succeed.
    for (const manager of ['apt', 'apt-get', 'dnf', 'pacman', 'zypper'])
      this.#addProgram(manager, `case "$*" in *mpv*) ln -sf '${library}' '${this.libmpv}'; esac`);
    // The folder was made by root, so the ordinary user could not write in it otherwise.
    if (AS_ORDINARY_USER.length > 0) chownSync(this.home, NOBODY, NOBODY);
  }

  /** Types `npm start` in a terminal, and the answer to the question that follows. */
  async start(answer: string) {
    const command = [
      ...AS_ORDINARY_USER,
      'npm',
      'start',
      '--',
      '--no-open',
      '--port',
      '0',
      '--data',
      this.home,
    ];
    // Emptied for each start, or the patterns below would match the question and the address of
    // the former one.
    this.output = '';
    // script gives the command a pseudo-terminal, without which a program can tell that nobody is
    // there to answer. The words are joined unquoted, so none may contain a space.
    this.#terminal = spawn('script', ['-qec', command.join(' '), '/dev/null'], { env: this.#env });
    this.#terminal.stdout!.on('data', (piece) => {
      this.output += piece;
    });
    await expect.poll(() => this.output).toMatch(/needs libmpv .*\[Y\/n\]/);
    this.#terminal.stdin!.write(`${answer}\n`);
    // Output arrives in pieces. The white space after the key proves that the address is complete.
    await expect.poll(() => this.output).toMatch(/\?key=\S+\s/);
    const address = /http:\S+\?key=\S+/.exec(this.output)![0];
    const mails = /Mails .*(http:\S+)/.exec(this.output)![1]!;
    return { address, origin: new URL(address).origin, services: new URL(mails).origin };
  }

  run(command: string) {
    const [program, ...args] = [...AS_ORDINARY_USER, 'sh', '-c', command];
    execFileSync(program!, args, { env: this.#env });
  }

  async stop() {
    // kill() returns false once the process has ended. Waiting then would never finish, as its
    // exit event has passed; so stop() may be called twice.
    if (!this.#terminal?.kill()) return;
    await once(this.#terminal, 'exit');
  }

  async dispose() {
    // The process has its data in this folder, so it must end before the folder goes.
    await this.stop();
    rmSync(this.home, { recursive: true, force: true, maxRetries: 5 });
  }

  #addProgram(name: string, script: string) {
    writeFileSync(join(this.home, name), `#!/bin/sh\n${script}\n`);
    chmodSync(join(this.home, name), 0o755);
  }
}

let machine: NewMachine;
test.beforeEach(() => {
  machine = new NewMachine();
});
test.afterEach(() => machine.dispose());

test('asks an ordinary user for libmpv, and plays without a restart once it is installed', async ({
  browser,
}) => {
  // An empty line takes the default, which is yes, and the link must exist afterwards.
  await machine.start('');
  expect(existsSync(machine.libmpv)).toBe(true);
  await machine.stop();
  // Removes the link and not the library, so the next start has to ask again.
  rmSync(machine.libmpv);

  const host = await machine.start('n');
  const { call, demoAddress } = await signInHost(host, 'ada@example.org');
  await addTestPlaylist(call, demoPlaylist(demoAddress));
  const page = await browser.newPage({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
  });
  await page.goto(host.address);
  await page.getByRole('button', { name: 'TV', exact: true }).tap();
  await page
    .locator('[data-tab="liveTv"]')
    .getByRole('button', { name: /Fennocourt TV|Velrador Plus/ })
    .tap();
  const command = page.getByText(/^sudo \w+ .*mpv/);
  await expect(command).toBeVisible();
  await page.screenshot({ path: test.info().outputPath('missing.png') });
  // Runs the very text that the page shows, with the same PATH, so that the scripts above answer
  // it.
  machine.run((await command.textContent())!);
  // Neither the host nor the page was restarted, so the player must have found the new library by
  // itself.
  await expectMovingPicture(page);
  await page.close();
});
