import { expect, it } from 'vitest';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { spotlightChannel } from './spotlight_channel.ts';

const channels = [1, 2, 3, 4].map((streamId) => ({ streamId }) as LiveChannel);

it.each([
  { favourites: [2, 3], onAir: [1, 3], featured: 3 },
  { favourites: [2], onAir: [1], featured: 2 },
  { favourites: [], onAir: [4], featured: 4 },
  { favourites: [], onAir: [], featured: 1 },
  { favourites: [1, 2], onAir: [1], forAdults: [1], featured: 2 },
  { favourites: [], onAir: [], forAdults: [1, 2, 3, 4], featured: 1 },
])('features channel $featured for %o', ({ favourites, onAir, forAdults = [], featured }) => {
  const guide = {
    favouriteChannels: () => channels.filter(({ streamId }) => favourites.includes(streamId)),
    currentProgrammeFor: (id: number) => (onAir.includes(id) ? ({} as never) : null),
    hasGuideData: onAir.length > 0,
    isForAdults: ({ streamId }: LiveChannel) => forAdults.includes(streamId),
  };
  expect(spotlightChannel(guide, channels)?.streamId).toBe(featured);
});
