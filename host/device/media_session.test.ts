/*
 * Tests the media session from both ends: a fake page invokes the channel, and the real
 * `playerctl` program reads the player and sends it commands over a private D-Bus daemon. What the
 * page shows must arrive on the bus, and what the desktop asks for must come back to the page as
 * channel calls.
 */
import { execFile, spawn } from 'node:child_process';
import { once } from 'node:events';
import { promisify } from 'node:util';
import { expect, it, onTestFinished, vi } from 'vitest';
import type { PageFunctions } from '#platform/contract.ts';
import type { PageLink } from '../abilities.ts';
import { NativeChannels } from './channels.ts';
import { createMediaSession } from './media_session.ts';

function connectPage(sessionBus: string) {
  const channels = new NativeChannels();
  const session = createMediaSession({ sessionBus }, channels);
  onTestFinished(() => session.close?.());
  const commands: unknown[][] = [];
  const page = { channelCalled: async (_: string, ...command: unknown[]) => commands.push(command) };
  const gone = new AbortController();
  // The link has no `answers`, since neither of the two `connect` methods used here reads them.
  const link = { page: page as unknown as PageFunctions, gone: gone.signal } as PageLink;
  session.connect(link);
  // Both connections need the same `page` object, because the session recognises its owner by
  // identity.
  const { channelInvoke } = channels.connect(link);
  const invoke = (method: string, argument?: unknown) =>
    channelInvoke('com.korvello.now_playing', method, argument);
  return { invoke, commands, gone };
}

it('is a media player on the session bus until its page is gone', async () => {
  const daemon = spawn('dbus-daemon', ['--session', '--nofork', '--print-address']);
  onTestFinished(() => void daemon.kill());
  const address = String((await once(daemon.stdout, 'data'))[0]).trim();
  const playerctl = async (...args: string[]) => {
    const env = { ...process.env, DBUS_SESSION_BUS_ADDRESS: address };
    return (await promisify(execFile)('playerctl', args, { env })).stdout.trim();
  };
  const { invoke, commands, gone } = connectPage(address);
  // Has to come first: metadata and state from a page that does not own the session are ignored.
  await invoke('activateSession');
  await invoke('setMetadata', {
    title: 'The\0 Crossing',
    artworkUrl: 'file:///etc/passwd',
    durationMs: 600_000,
    isLive: false,
    supportsJumps: true,
  });
  await invoke('setPlaybackState', { playing: true, positionMs: 1000 });
  const format = '{{status}}|{{title}}|{{mpris:length}}|{{mpris:artUrl}}';
  // The player appears on the bus asynchronously, hence the repeated attempts. The null character
  // and the `file:` artwork are gone, and 600,000 ms have become 600,000,000 microseconds.
  await vi.waitFor(async () =>
    expect(await playerctl('metadata', '--format', format)).toBe('Playing|The Crossing|600000000|'),
  );

  for (const args of [['play-pause'], ['position', '90'], ['position', '5-'], ['next']])
    await playerctl(...args);
  // `next` becomes a jump of 10 seconds, because the metadata allows jumps but no skipping.
  expect(commands).toEqual([
    ['onPause', undefined],
    ['onSeek', { positionMs: 90_000 }],
    ['onJump', { seconds: -5 }],
    ['onJump', { seconds: 10 }],
  ]);

  gone.abort();
  await vi.waitFor(() => expect(playerctl('status')).rejects.toThrow('No players found'));
});

// The first address leads to no socket and the second is no bus address at all. Playback must not
// notice either.
it.each(['unix:path=/nowhere/bus', 'nonsense'])('accepts its calls when the bus is "%s"', async (address) => {
  const { invoke } = connectPage(address);
  for (const method of ['activateSession', 'setMetadata', 'setPlaybackState', 'clear', 'deactivateSession'])
    expect(await invoke(method, {})).toBeNull();
});
