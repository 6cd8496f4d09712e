/*
 * Starts real host processes and checks their life from the first start to the last signal: a
 * second start on the same data folder, the windows they open, updates, full disks, taken ports
 * and hanging players. start() is for runs that end by themselves, HostProcess for those that
 * stay, and connect() speaks to a host as its page does. Desktop programs are replaced by scripts
 * in a temporary folder at the front of the PATH, which leave files as evidence. Tests that spawn
 * something must end it before they delete its folder.
 */
import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, statSync } from 'node:fs';
import {
  chmod,
  cp,
  mkdir,
  mkdtemp,
  readdir,
  readFile,
  readlink,
  realpath,
  rm,
  symlink,
  writeFile,
} from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { text } from 'node:stream/consumers';
import { promisify } from 'node:util';
import { WebSocket } from 'ws';
import { openDoor } from '#platform/open_door.ts';
import { PageEvents } from '#platform/page_events.ts';
import { BROWSERS } from '../../host/device/system_packages.mjs';
import { current, currentHost } from '../../scripts/build.mjs';
import { HostProcess } from '../support/host_process.ts';
import { expect, test } from '../support/test.ts';

/** Starts a second process and returns its output and exit code. */
async function start(...args: string[]) {
  // The same Node that runs the test runs the built host, and --no-open keeps a browser from
  // appearing.
  const child = spawn(process.execPath, [currentHost, '--no-open', ...args], {
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  // Both streams are read while waiting for the exit, so a full pipe cannot block the child and no
  // output is lost.
  const [out, errors, [code]] = await Promise.all([
    text(child.stdout),
    text(child.stderr),
    once(child, 'exit'),
  ]);
  return { out, errors, code };
}

/** Connects to the host as a page would. */
async function connect({ address, origin }: HostProcess) {
  // Opening the address with its key sets the cookie, which the socket has to present later.
  const [cookie = ''] = (await fetch(address)).headers.getSetCookie();
  class Connection extends WebSocket {
    constructor(door: string) {
      // A browser would add the cookie by itself. Here it goes into the header, cut to its first
      // part: "a=b; Path=/" becomes "a=b".
      super(door, { headers: { cookie: cookie.split(';')[0] } });
    }
  }
  Object.assign(globalThis, { WebSocket: Connection });
  return openDoor(new PageEvents(), `${origin.replace('http', 'ws')}/door`);
}

test('a second start hands its link to the first, and refuses what that cannot do', async ({ host }) => {
  const link = 'korvello://invite?code=AB12';
  // Compared as a whole, so a stray warning on either stream fails the test, too.
  expect(await start('--data', host.data, link)).toEqual({
    out: `Korvello is running already and got the link: ${host.address}\n`,
    errors: '',
    code: 0,
  });
  const door = await connect(host);
  // The link waits in the first host until someone takes it, so connecting afterwards is early
  // enough.
  expect(await door.host.takeLinks()).toEqual([link]);
  door.close();

  const errors = 'Korvello is running already, without a log. End it first.\n';
  expect(await start('--data', host.data, '--log')).toEqual({ out: '', errors, code: 1 });
  expect(await start('--data', host.data, '--tv')).toMatchObject({
    errors: expect.stringContaining('--second-device'),
    code: 1,
  });
});

test('a normal start opens a window and takes care of links from the desktop', async () => {
  // The spaces in the name are deliberate: paths that are not quoted somewhere would break here.
  const home = await mkdtemp(join(tmpdir(), 'korvello home '));
  // Fake desktop programs that record their arguments.
  for (const name of ['chromium', 'xdg-mime'])
    await writeFile(join(home, name), `#!/bin/sh\necho "$@" > "${home}/${name}.asked"\n`, { mode: 0o755 });
  // With the XDG folders taken out, the defaults below HOME apply and the test does not touch the
  // user's own files.
  const { XDG_DATA_HOME, XDG_CONFIG_HOME, XDG_CACHE_HOME, ...rest } = process.env;
  const env = { ...rest, HOME: home, DISPLAY: ':9', PATH: `${home}:${process.env.PATH}` };
  const child = spawn(process.execPath, [currentHost, '--port', '0'], { env });
  // Until the script has run there is no file; the empty text lets the poll go on.
  const asked = (name: string) => readFile(join(home, `${name}.asked`), 'utf8').catch(() => '');
  await expect
    .poll(() => asked('chromium'))
    .toMatch(/^--app=http:\/\/127\.0\.0\.1:\d+\/\?key=\S+ --user-data-dir=/);
  await expect.poll(() => asked('xdg-mime')).toContain('x-scheme-handler/korvello');
  const entry = await readFile(join(home, '.local/share/applications/korvello.desktop'), 'utf8');
  // Both paths are quoted in the entry, and %u is where the desktop puts the link.
  expect(entry).toContain(`Exec="${process.execPath}" "${resolve(currentHost)}" %u\n`);
  // Listening begins before the kill, so the exit cannot be missed.
  const ended = once(child, 'exit');
  child.kill();
  await ended;
  await rm(home, { recursive: true });
});

test('a start of another version takes over the open page, but interrupts no film', async ({ page }) => {
  const update = join(dirname(await realpath(current)), 'update');
  // The copy is complete and has no links back to the current build, so it can act as a build of
  // its own.
  await cp(current, update, { recursive: true, dereference: true, filter: (path) => !path.endsWith('.map') });
  const host = await HostProcess.start();
  await page.goto(host.address);
  const door = await connect(host);
  // A player stands for a film that is being watched, and must exist before the update tries to
  // start.
  await door.host.playerCreate('film');
  const programs = await mkdtemp(join(tmpdir(), 'korvello-programs-'));
  // The script leaves a file if a browser is opened, which is checked after the takeover.
  await writeFile(join(programs, 'chromium'), `#!/bin/sh\ntouch ${programs}/opened\n`, { mode: 0o755 });
  const startUpdate = (...args: string[]) =>
    spawn(process.execPath, [join(update, 'host/main.js'), '--data', host.data, ...args], {
      stdio: ['ignore', 'pipe', 'inherit'],
      env: { ...process.env, DISPLAY: ':9', PATH: `${programs}:${process.env.PATH}` },
    });

  const refused = startUpdate('--no-open');
  // The text is complete only when the output closes, so the refused start is waited for here.
  expect(await text(refused.stdout)).toContain('the new version comes with a later start');
  // null means that the process is still running.
  expect(host.process.exitCode).toBeNull();

  await door.host.playerClose('film');
  door.close();
  // A mark on the window is lost by a reload, so its absence proves that the page was loaded anew.
  await page.evaluate(() => Object.assign(window, { isFormer: true }));
  const successor = startUpdate();
  // The old host ends because of the successor; nothing in the test stops it.
  await once(host.process, 'exit');
  // While the page reloads evaluate can fail. That counts as "still the former page", and the poll
  // asks again.
  await expect.poll(() => page.evaluate(() => 'isFormer' in window).catch(() => true)).toBe(false);
  const { launch } = await page.evaluate(async () =>
    (await fetch('/started-again', { method: 'POST', body: '{}' })).json(),
  );
  expect(launch).toMatchObject({ buildId: 'update' });
  // The successor was started without --no-open, but an open page was there to take over, so no
  // window was needed.
  expect(existsSync(join(programs, 'opened'))).toBe(false);
  successor.kill();
  await once(successor, 'exit');
  await rm(update, { recursive: true });
  await rm(programs, { recursive: true });
  await host.dispose();
});

test('a television opens full screen, and leaving it closes the window', async () => {
  const programs = await mkdtemp(join(tmpdir(), 'korvello-programs-'));
  // A browser that takes its profile's lock, as the real one does, and stays open.
  const browser = `#!${process.execPath}
    const fs = require('node:fs');
    const profile = process.argv.find((arg) => arg.startsWith('--user-data-dir=')).split('=')[1];
    fs.mkdirSync(profile);
    fs.symlinkSync('my-machine-' + process.pid, profile + '/SingletonLock');
    fs.writeFileSync('${programs}/state', process.argv.join(' '));
    process.on('SIGTERM', () => process.exit(fs.writeFileSync('${programs}/state', 'closed')));
    setTimeout(() => {}, 60_000);`;
  await writeFile(join(programs, 'chromium'), browser, { mode: 0o755 });
  // The script overwrites this file: first its arguments, and "closed" once it gets SIGTERM.
  const state = () => readFile(join(programs, 'state'), 'utf8').catch(() => '');
  const host = await HostProcess.start({ args: ['--tv'] });

  // Nothing but the script's folder is in the PATH, so no real browser can be found.
  const env = { ...process.env, DISPLAY: ':9', PATH: programs };
  // This start says nothing of a television. The running host is one, and that decides for the
  // full screen.
  const second = spawn(process.execPath, [currentHost, '--data', host.data], { env });
  expect((await once(second, 'exit'))[0]).toBe(0);
  await expect.poll(state).toContain('--start-fullscreen');
  const door = await connect(host);
  // The answer is not awaited, since the host ends with this call; the script's file shows the
  // result.
  door.host.quit();
  await expect.poll(state).toBe('closed');
  door.close();
  await host.dispose();
  await rm(programs, { recursive: true });
});

test('without Chromium a television opens in a Firefox of its own, which ends with it', async () => {
  const programs = await mkdtemp(join(tmpdir(), 'korvello-programs-'));
  // Found before the real programs, these fail at once, so that the next choice has to be tried.
  for (const name of BROWSERS) await writeFile(join(programs, name), '#!/bin/sh\nexit 1\n', { mode: 0o755 });
  const host = await HostProcess.start({ args: ['--tv'] });
  const PATH = `${programs}:${process.env.PATH}`;
  // Headless, Firefox needs no display, so ":9" need not exist.
  const env = { ...process.env, DISPLAY: ':9', MOZ_HEADLESS: '1', PATH };
  const openAgain = async () => {
    const second = spawn(process.execPath, [currentHost, '--data', host.data], { env });
    expect((await once(second, 'exit'))[0]).toBe(0);
  };
  /** The lock of its profile names the process: "127.0.1.1:+4711". */
  const findProcess = async () =>
    (await readlink(join(host.data, 'own/firefox/lock')).catch(() => '')).split('+')[1];
  await openAgain();
  await expect.poll(findProcess).toMatch(/^\d+$/);
  const pid = await findProcess();
  expect(readFileSync(`/proc/${pid}/cmdline`, 'utf8')).toContain('--kiosk');
  await openAgain();
  // The same process means that the second opening did not start another Firefox.
  expect(await findProcess()).toBe(pid);
  const door = await connect(host);
  door.host.quit();
  // An entry in /proc lasts as long as its process, so this waits for the real end of the browser.
  await expect.poll(() => existsSync(`/proc/${pid}`)).toBe(false);
  door.close();
  await host.dispose();
  await rm(programs, { recursive: true });
});

test('the host starts on a full disk', async () => {
  const host = await HostProcess.start({ expectedError: /^Cannot write to .*: ENOSPC/ });
  // The host must be down while its files are exchanged.
  await host.stop();
  // Without this file the next start has to write it again, which is the write that shall fail.
  await rm(join(host.data, 'own/door.json'));
  // Each write to /dev/full fails with ENOSPC, so the link makes one file behave as on a full
  // disk.
  await symlink('/dev/full', join(host.data, 'own/door.json.new'));
  await host.restart('SIGTERM', ['--port', '0']);
  expect((await fetch(host.address)).status).toBe(200);
  // The failure is told once, and the host answers all the same.
  expect(host.expectedErrors).toHaveLength(1);
  await host.dispose();
});

test('a taken port leads to the next free one, which stays; what a host keeps is readable by its user only', async ({
  host,
}) => {
  const own = join(host.data, 'own');
  // The mask keeps the bits of group and others: 0o700 gives 0, while 0o750 would give 0o050.
  expect(statSync(own).mode & 0o077).toBe(0);
  for (const name of ['door.json', 'lock']) expect(statSync(join(own, name)).mode & 0o077).toBe(0);

  const taken = new URL(host.origin).port;
  // The fixture's host holds this port, so the neighbour has to move to a higher one.
  const neighbour = await HostProcess.start({ port: taken });
  const { origin, address } = neighbour;
  expect(Number(new URL(origin).port)).toBeGreaterThan(Number(taken));
  await neighbour.restart();
  // After the restart the whole address is the same, the port it moved to as well as the key, so
  // an opened page or a bookmark stays valid.
  expect(neighbour.address).toBe(address);
  await neighbour.dispose();
});

test('a data folder that cannot be used ends in one sentence', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'korvello-folder-'));
  const file = join(folder, 'file');
  await writeFile(file, '');
  // Writing the first key fails as on a full disk.
  await mkdir(join(folder, 'full/own'), { recursive: true });
  await symlink('/dev/full', join(folder, 'full/own/services.key.new'));
  const sentence = (reason: string) => ({ out: '', errors: `Korvello cannot start: ${reason}.\n`, code: 1 });
  // The file stands where the data folder should be, so a folder below it cannot be made.
  expect(await start('--data', file)).toEqual(
    sentence(`a file stands where a folder is named (${file}/documents)`),
  );
  // A start that fails this early must print its reason alone, without a stack trace, and end with
  // code 1.
  expect(await start('--data', join(folder, 'full'))).toEqual(sentence('no space left on the disk'));
  await rm(folder, { recursive: true });
});

test('an update that does not fit on the disk leaves the packages that worked', async () => {
  const project = await mkdtemp(join(tmpdir(), 'korvello-project-'));
  const copied = [
    'scripts',
    'host/device/system_packages.mjs',
    'package.json',
    'package-lock.json',
    '.npmrc',
  ];
  // Only what the script needs is copied, so the project's own packages are out of reach.
  for (const name of copied) await cp(name, join(project, name), { recursive: true });
  await mkdir(join(project, 'node_modules'));
  // This file marks the packages that worked, and is looked for at the end.
  await writeFile(join(project, 'node_modules/.package-lock.json'), '{"packages":{}}');
  // npm reports success all the same.
  const warning = 'npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device, write';
  // This npm makes an empty node_modules where it is called, warns and still exits with 0, so
  // neither the code nor the folder tells of the failure.
  const npm = `#!/bin/sh\nmkdir node_modules\necho '${warning}' >&2\n`;
  await writeFile(join(project, 'npm'), npm, { mode: 0o755 });
  const script = `import('${join(project, 'scripts/ready.mjs')}').then(({ packages }) => packages())`;
  // The environment is nearly empty, so settings of the npm that runs the tests do not leak in.
  const env = { PATH: `${project}:${process.env.PATH}`, HOME: project };
  const { stderr } = await promisify(execFile)(process.execPath, ['-e', script], { env });
  expect(stderr).toBe('There is no space left on the disk.\nThe packages could not be installed.\n');
  // The marker is the only entry, so the old folder is in place and not the empty one of the
  // failed run.
  expect(await readdir(join(project, 'node_modules'))).toEqual(['.package-lock.json']);
  await rm(project, { recursive: true });
});

test('who may not write in the project is told what to do', async () => {
  const project = await mkdtemp(join(tmpdir(), 'korvello-project-'));
  for (const name of ['scripts', 'host/device/system_packages.mjs', 'package-lock.json'])
    await cp(name, join(project, name), { recursive: true });
  // Reading and entering stay allowed, but nobody may create a file here.
  await chmod(project, 0o555);
  // Root may write anywhere, until it gives up that right.
  const asUser = process.getuid?.() === 0 ? ['setpriv', '--bounding-set=-dac_override'] : ['env'];
  // env only passes the command on, so both cases have a program in front and can be started
  // alike.
  const child = spawn(asUser[0]!, [...asUser.slice(1), process.execPath, join(project, 'scripts/start.mjs')]);
  // Reading begins before the exit is awaited, so nothing that was printed is lost.
  const errors = text(child.stderr);
  expect((await once(child, 'exit'))[0]).toBe(1);
  expect(await errors).toBe(
    `Korvello cannot be built, because you may not write in ${project}. Start it once as the owner of that folder, or copy the folder to a place of your own.\n`,
  );
  // Entries can only be deleted from a folder that may be written, so the right comes back first.
  await chmod(project, 0o755);
  await rm(project, { recursive: true });
});

test('invalid arguments end in a line of help', async () => {
  // "tv" is no port number, so the host must end before it prints an address.
  const wrong = await start('--port', 'tv');
  expect(wrong).toMatchObject({ out: '', code: 1 });
  expect(wrong.errors).toContain('npm start -- [--tv]');
});

for (const signal of ['SIGINT', 'SIGTERM'] as const)
  test(`${signal} ends the host at once, although its players hang, and then them, too`, async () => {
    const begin = Date.now();
    const host = await HostProcess.start();
    // Tells how busy the machine is.
    const startMs = Date.now() - begin;
    const door = await connect(host);
    // Makes sure that a player process exists, for without children there would be nothing to
    // hang.
    await door.host.playerPrepare();
    const { pid } = host.process;
    // Linux lists the direct children of the main thread here, as numbers between spaces.
    const children = readFileSync(`/proc/${pid}/task/${pid}/children`, 'utf8').trim().split(' ');
    // An empty list would split into one empty text, which this check refuses.
    expect(children).toContainEqual(expect.stringMatching(/^\d+$/));
    // SIGSTOP cannot be caught. A stopped child does not act on a polite request to end, just like
    // one that hangs.
    for (const child of children) process.kill(Number(child), 'SIGSTOP');
    const stopped = Date.now();
    await host.stop(signal);
    // The limit grows with the measured start: after 700 ms for starting, stopping may take just
    // under 2200 ms.
    expect(Date.now() - stopped).toBeLessThan(1500 + startMs);
    // A signal sent to a stopped process can stay pending. SIGCONT lets those that are left act on
    // it.
    for (const child of children) if (existsSync(`/proc/${child}`)) process.kill(Number(child), 'SIGCONT');
    // Then no player may outlive its host, which is asked repeatedly because ending takes a
    // moment.
    await expect.poll(() => children.filter((child) => existsSync(`/proc/${child}`))).toEqual([]);
    door.close();
    await host.dispose();
  });
