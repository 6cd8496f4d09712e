import { execFileSync } from 'node:child_process';
import sharp from 'sharp';
import { expect, it, onTestFinished, vi } from 'vitest';
import { PictureShrinker } from './picture_shrinker.ts';

const BOX = { width: 100, height: 100, fit: 'cover' } as const;
const pictureProcesses = () => {
  try {
    const found = execFileSync('pgrep', ['-P', `${process.pid}`, '-f', 'picture_process'], {
      encoding: 'utf8',
    });
    return found.trim().split('\n').map(Number);
  } catch {
    return []; // there is none
  }
};

it('asks again for what was lost with the process', async () => {
  const poster = await sharp({ create: { width: 3000, height: 3000, channels: 3, background: 'red' } })
    .png()
    .toBuffer();
  const shrinker = new PictureShrinker();
  onTestFinished(() => shrinker.close());
  const pictures = Promise.all([1, 2, 3, 4, 5, 6].map(() => shrinker.shrink(poster, BOX)));
  const [pid] = await vi.waitUntil(() => {
    const found = pictureProcesses();
    return found.length > 0 && found;
  });
  process.kill(pid!, 'SIGKILL');
  expect((await pictures).map(({ length }) => length > 0)).toEqual(Array(6).fill(true));
});
