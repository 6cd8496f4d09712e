import { expect, it } from 'vitest';
import type { LiveChannel } from '#provider/catalogue/records.ts';
import { countChannelsByCategory } from './category_counts.ts';

const channel = (categoryIds: string[], categoryId: string | null = null) =>
  ({ categoryIds, categoryId }) as unknown as LiveChannel;
const categories = [
  { id: '3,7', name: 'News' },
  { id: ' 12 , 15 ', name: 'Sport' },
  { id: '9', name: 'Films' },
  { id: '4', name: 'Empty' },
];

it('counts a channel once in each category, merged ones included', () => {
  const channels = [
    channel(['3', '7']),
    channel(['12']),
    channel(['15', '9']),
    channel([], '9'),
    channel([]),
  ];
  expect([...countChannelsByCategory(categories, channels).values()]).toEqual([1, 2, 2, 0]);
});
