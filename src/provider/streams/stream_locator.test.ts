import { expect, it, vi } from 'vitest';
import type { WantedStream } from '#core/titles.ts';
import { StreamLocator } from './stream_locator.ts';

const film = (id: string): WantedStream => ({
  kind: 'movie',
  item: { playlistId: 'home', id },
  containerExtension: 'mkv',
});

it.each([
  // [links expire, seconds later, asked for another film meanwhile, address]
  [false, 590, true, 'link 1'],
  [false, 610, false, 'link 2'],
  [true, 9, false, 'link 1'],
  [true, 11, false, 'link 2'],
  [true, 5, true, 'link 3'],
] as const)(
  'keeps one address, shortly where links expire (%s): after %i s, with another film between (%s), it is "%s"',
  async (linksExpire, later, hasOther, address) => {
    vi.useFakeTimers({ toFake: ['Date'] });
    let link = 0;
    const locator = new StreamLocator({
      streamAddresses: {
        resolveFilmStreamUrl: async () => `link ${++link}`,
        check: async (found: string) => found,
      } as never,
      addressElsewhere: async () => null,
      catalogueId: ({ id }) => Number(id),
      linksExpire: () => linksExpire,
      loginKey: () => 0,
    });
    await locator.prefetch(film('1'));
    vi.setSystemTime(Date.now() + later * 1000);
    if (hasOther) await locator.addressOf(film('2'));
    expect(await locator.addressOf(film('1'))).toBe(address);
    expect(await locator.addressOf(film('1'))).not.toBe(address);
  },
);
