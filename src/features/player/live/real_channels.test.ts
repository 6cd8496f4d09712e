import { once } from 'node:events';
import { readFile } from 'node:fs/promises';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { setTimeout as wait } from 'node:timers/promises';
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { createTestPlatform } from '#host/testing/platform.ts';
import { startProvider } from '#local-services/provider/index.ts';
import type { PlayerServices } from '../player_services.ts';
import { openTestPage } from '../testing/test_page.ts';

/** Real players need Node, and the page a few names of the browser. */
beforeEach(() => {
  vi.stubGlobal('document', { visibilityState: 'hidden', addEventListener() {}, removeEventListener() {} });
  vi.stubGlobal('cancelAnimationFrame', () => {});
});

/** Opens the channel of a server that answers like this. */
async function watch(answer: (response: ServerResponse) => unknown) {
  const host = await createTestPlatform();
  const server = createServer((_, response) => void answer(response));
  await once(server.listen(0, '127.0.0.1'), 'listening');
  onTestFinished(async () => {
    server.close();
    server.closeAllConnections();
    await host.dispose();
  });
  const createPlayer: typeof host.createPlayer = (onEvent, options) =>
    host.createPlayer(onEvent, { ...options, ao: 'null' });
  const { page } = await openTestPage({
    launch: { kind: 'channel', streamUrl: `http://127.0.0.1:${(server.address() as AddressInfo).port}/1.ts` },
    services: { platform: { http: host.http, createPlayer } } as unknown as PlayerServices,
  });
  return page;
}

it('plays a channel that its server starts when somebody asks, and sends nothing for the first 3 s', async () => {
  const provider = await startProvider({});
  onTestFinished(() => provider.close());
  let askedAt: number | null = null;
  const page = await watch((response) => {
    askedAt ??= performance.now();
    const location = `${provider.address}/live/demo/demo/1.ts`;
    if (performance.now() - askedAt < 3000) response.writeHead(200, { 'content-type': 'video/mp2t' }).end();
    else response.writeHead(302, { location }).end();
  });
  const causes = new Set<string>();
  page.subscribe(() => causes.add(page.view.errorMessage ?? ''));
  await vi.waitFor(() => expect(page.engine.state.positionSeconds).toBeGreaterThan(1));
  expect([...causes].filter((cause) => cause.includes('cause'))).toEqual([]);
});

/** 5 s of AAC, of AC-3, and of AAC again. `parts` says when each of them ends. */
const SOUND = { file: 'e2e/support/clips/changing_sound.mpegts', parts: [5, 10, 15] };
/** 4 s of H.264, 13 of HEVC, and 5 of H.264 again. */
const PICTURE = { file: 'e2e/support/clips/changing_picture.mpegts', parts: [4, 17, 22] };
const PACKET = 188;
const STEP_MS = 50;

/**
 * Sends the clip as a live channel does. Each connection begins with the last two seconds. Its clock stands still
 * while the process does, and at `holdsAt`, so that nobody misses a part on a busy machine.
 */
function broadcast(clip: Buffer, lasts: number) {
  const byteAt = (seconds: number) =>
    Math.floor((clip.length / PACKET) * Math.min(1, Math.max(0, seconds / lasts))) * PACKET;
  const clock = { seconds: 2, holdsAt: lasts };
  let timer: NodeJS.Timeout | undefined;
  onTestFinished(() => clearInterval(timer));
  const answer = async (response: ServerResponse) => {
    timer ??= setInterval(() => {
      clock.seconds = Math.min(clock.seconds + STEP_MS / 1000, clock.holdsAt);
    }, STEP_MS);
    response.writeHead(200, { 'content-type': 'video/mp2t' });
    for (let sent = byteAt(clock.seconds - 2); sent < clip.length && !response.destroyed; ) {
      const next = byteAt(clock.seconds);
      response.write(clip.subarray(sent, next));
      sent = next;
      await wait(STEP_MS);
    }
  };
  return { answer, clock };
}

it.each([
  ['sound', 'audio-codec-name', SOUND, ['aac', 'ac3', 'aac']],
  ['picture', 'video-format', PICTURE, ['h264', 'hevc', 'h264']],
])(
  'stands for 3 s at most when the %s of a channel changes its codec, and when it changes back',
  async (_, property, { file, parts }, codecs) => {
    const { answer, clock } = broadcast(await readFile(file), parts.at(-1)!);
    const page = await watch(answer);
    let movedAt = 0;
    let longestSeconds = 0;
    page.listen(page.engine.position, () => {
      if (movedAt > 0) longestSeconds = Math.max(longestSeconds, clock.seconds - movedAt);
      movedAt = clock.seconds;
    });
    for (const [at, codec] of codecs.entries()) {
      clock.holdsAt = parts[at]!;
      await vi.waitFor(async () => expect(await page.engine.get(property)).toBe(codec), { timeout: 60_000 });
    }
    const before = page.engine.state.positionSeconds;
    await vi.waitFor(() => expect(page.engine.state.positionSeconds).toBeGreaterThan(before));
    expect(longestSeconds).toBeLessThan(3);
  },
);

it('does not open a channel again whose sound is damaged', async () => {
  const clip = await readFile(SOUND.file);
  const AUDIO = 0x101;
  let count = 0;
  for (let at = 0; at < clip.length / 3; at += PACKET) {
    const isAudio = (clip.readUInt16BE(at + 1) & 0x1fff) === AUDIO;
    if (isAudio && ++count > 100 && count % 3 === 0)
      for (let place = 60; place < PACKET; place += 9) clip[at + place]! ^= 0x5a;
  }
  const answer = vi.fn(broadcast(clip, SOUND.parts.at(-1)!).answer);
  const page = await watch(answer);
  await vi.waitFor(() => expect(page.engine.state.positionSeconds).toBeGreaterThan(3));
  expect(answer).toHaveBeenCalledOnce();
});
