/*
 * Checks what the host tells about its machine, how it opens addresses, how it follows network
 * links and how native channels reach pages. One test platform and one temporary folder serve the
 * whole run. System programs are replaced by shell scripts in that folder, which is put in front
 * of the search path, so the tests see what the host passes to a program and choose what it
 * answers.
 */
import { chmodSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it, vi } from 'vitest';
import type { NetworkInterface, NetworkLink, PageFunctions } from '#platform/contract.ts';
import { StreamedResponses } from '../door/streamed_responses.ts';
import { createTestPlatform } from '../testing/platform.ts';
import { NativeChannels } from './channels.ts';
import { VERSION } from './device.ts';
import { NetworkLinks } from './network_links.ts';

let platform: Awaited<ReturnType<typeof createTestPlatform>>;
let tools: string;
beforeAll(async () => {
  platform = await createTestPlatform();
  tools = mkdtempSync(join(tmpdir(), 'korvello-tools-'));
});
afterAll(async () => {
  await platform.dispose();
  rmSync(tools, { recursive: true });
});

/** Installs a script that stands in for a system program. */
function install(name: string, script: string) {
  writeFileSync(join(tools, name), `#!/bin/sh\n${script}\n`);
  chmodSync(join(tools, name), 0o755);
  // The two system folders stay in the path because the scripts may need ordinary tools.
  vi.stubEnv('PATH', `${tools}:/bin:/usr/bin`);
}

it('tells the version of the package', async () => {
  expect(VERSION).toBe(JSON.parse(readFileSync('package.json', 'utf8')).version);
  expect(await platform.device.facts()).toMatchObject({
    version: VERSION,
    locale: expect.stringMatching(/^\w+(-\w+)?$/),
  });
});

describe('opening an address outside', () => {
  it('hands it to the system as one argument', async () => {
    const seen = join(tools, 'seen');
    // The script writes down how many arguments it got, and then the first one.
    install('xdg-open', `printf '%s\\n' "$#" "$1" > ${seen}`);
    await platform.device.openOutside('https://a.example/?a=1&b=$(touch x);c');
    // A count of 1 shows that neither the ampersand, the semicolon nor the `$(…)` was interpreted
    // by a shell. The space arrives as `%20`.
    expect(readFileSync(seen, 'utf8')).toBe('1\nhttps://a.example/?a=1&b=$(touch%20x);c\n');
  });

  // `--help` would be read as an option by the program, and it is not an absolute address either.
  it.each(['file:///etc/passwd', 'javascript:alert(1)', '--help', 'korvello://x'])('refuses %s', (address) =>
    expect(platform.device.openOutside(address)).rejects.toMatchObject({ code: 'address' }),
  );

  it('tells that nothing can open it', async () => {
    // Here the program exists but fails. Below, it cannot be found at all, and the message has to
    // name the package that provides it.
    install('xdg-open', 'exit 3');
    await expect(platform.device.openOutside('mailto:a@b.example')).rejects.toMatchObject({
      code: 'unsupported',
    });
    vi.stubEnv('PATH', '/nowhere');
    await expect(platform.device.openOutside('https://a.example')).rejects.toThrow('xdg-utils');
  });
});

describe('network links', () => {
  // Part of every list below, so the cases with an empty result also show that loopback does not
  // count as a link.
  const loopback = { name: 'lo', addresses: ['127.0.0.1', '::1'] };
  const up = (...names: string[]): NetworkInterface[] => [
    loopback,
    ...names.map((name) => ({ name, addresses: ['10.0.0.2'] })),
  ];
  it.each<[string[], NetworkLink[]]>([
    [
      ['wlp3s0', 'enp2s0'],
      ['wifi', 'ethernet'],
    ],
    [['wwan0'], ['mobile']],
    [
      ['eth0', 'tun0'],
      ['ethernet', 'other'],
    ],
    [['docker0', 'br-12ab', 'veth9'], []],
    [[], []],
  ])('of %j are %j', (names, links) => {
    // The result keeps the order of the interfaces. Container bridges and their virtual ends are
    // left out, while a tunnel counts as `other`.
    expect(new NetworkLinks(false, () => up(...names)).current).toEqual(links);
    // Services on this machine need no other link.
    expect(new NetworkLinks(true, () => up(...names)).current).toEqual(links.length > 0 ? links : ['other']);
  });
  it('are told to every page when they change, until it goes', () => {
    // Has to come before the links are connected, so that their timer is a fake one that the test
    // can advance.
    vi.useFakeTimers();
    let names = ['wlan0'];
    const links = new NetworkLinks(false, () => up(...names));
    const received: NetworkLink[][] = [];
    const stop = platform.device.onNetworkChange((now) => received.push(now));
    const gone = new AbortController();
    links.connect({ page: platform.events, gone: gone.signal, answers: new StreamedResponses() });
    vi.advanceTimersByTime(5000);
    names = [];
    vi.advanceTimersByTime(5000);
    // The first five seconds bring no change and therefore no message. Only the loss of `wlan0` in
    // the next five is told, as an empty list.
    expect(received).toEqual([[]]);
    gone.abort();
    // The only page has left, so no timer may keep running for it.
    expect(vi.getTimerCount()).toBe(0);
    stop();
  });
});

describe('native channels', () => {
  it.each([
    ['u 3', { metered: true }],
    ['u 2', { metered: false }],
    ['u 0', {}],
  ])('tell whether the network costs money: %s', async (answer, constraints) => {
    // Imitates the tool's output, a type letter and a number. The `u 0` case has no entry in the
    // table of answers, which gives an empty object and not `metered: false`.
    install('busctl', `echo '${answer}'`);
    expect(await platform.channel('com.korvello.app/network').invoke('constraints')).toEqual(constraints);
  });

  it('accept what a desktop has no place for, and refuse what nobody knows', async () => {
    const playing = platform.channel('com.korvello.now_playing');
    // This page never activated the session, so the call is ignored, but it still answers null.
    expect(await playing.invoke('setMetadata', { title: 'News' })).toBeNull();
    // Every plain object inherits `constructor`, so a lookup that did not insist on own properties
    // would find it.
    await expect(playing.invoke('constructor')).rejects.toMatchObject({ code: 'unsupported' });
    await expect(platform.channel('nobody').invoke('x')).rejects.toMatchObject({ code: 'unsupported' });
  });

  it('call every page, also when one of them fails', async () => {
    const channels = new NativeChannels();
    const broken = { channelCalled: () => Promise.reject(new Error('gone')) } as unknown as PageFunctions;
    // The broken page comes first, so a rejection that ended the round would keep the call from
    // the second page.
    for (const page of [broken, platform.events])
      channels.connect({ page, gone: new AbortController().signal, answers: new StreamedResponses() });
    const received: unknown[] = [];
    platform.channel('korvello/test').handle((...call) => received.push(call));
    await channels.call('korvello/test', 'onSeek', { positionMs: 5 });
    expect(received).toEqual([['onSeek', { positionMs: 5 }]]);
  });
});
